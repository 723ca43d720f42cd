import type { DravelChat } from '../clients/chat';
import type { MeRecord } from '../clients/protocol';
import { HiddenProvider } from './hiddenMessages';
import { HomePage } from './screens/HomePage';
import { PlainSettings } from './screens/PlainSettings';
import type { Screen } from './session/screen';

interface ChatAreaProps {
  screen: Screen;
  setScreen: (screen: Screen) => void;
  me: MeRecord;
  client: DravelChat;
  hiddenIds: ReadonlySet<string>;
  waitingCount: number;
  connectionNote: string;
  goBack: () => void;
  onSignOut: () => void;
}

/** What a member with a connected chat client sees. It holds no state of its own. */
export function ChatArea(props: ChatAreaProps) {
  return (
    <HiddenProvider value={props.hiddenIds}>
      <CurrentScreen {...props} />
    </HiddenProvider>
  );
}

function CurrentScreen({
  screen,
  setScreen,
  me,
  waitingCount,
  connectionNote,
  goBack,
  onSignOut,
}: ChatAreaProps) {
  switch (screen.at) {
    case 'settings':
      return <PlainSettings me={me} onBack={goBack} onSignOut={onSignOut} />;
    default:
      return (
        <HomePage admin={me.admin} waitingCount={waitingCount} note={connectionNote} setScreen={setScreen} />
      );
  }
}
