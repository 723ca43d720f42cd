import { useCallback, useEffect, useMemo } from 'react';
import { StyleSheet, useColorScheme, View } from 'react-native';
import type { DravelVideoClient } from '../call';
import { Chat, OverlayProvider, useOverlayContext } from '../chat';
import type { ChatChannel, DravelChat } from '../clients/chat';
import type { MeRecord } from '../clients/protocol';
import { chatStyleFor } from './chatStyle';
import { HiddenProvider } from './hiddenMessages';
import { ChatInfo } from './screens/ChatInfo';
import { ChatList } from './screens/ChatList';
import { ChatScreen } from './screens/chat/ChatScreen';
import { HomePage } from './screens/HomePage';
import { NewChat } from './screens/NewChat';
import { RecentCalls } from './screens/RecentCalls';
import { Settings } from './screens/Settings';
import { HOME, type Screen } from './session/screen';
import { C } from './ui/palette';
import { s } from './ui/styles';

const ACCESSIBILITY = { enabled: true };

interface ChatAreaProps {
  screen: Screen;
  setScreen: (screen: Screen) => void;
  me: MeRecord;
  client: DravelChat;
  video?: DravelVideoClient;
  hiddenIds: ReadonlySet<string>;
  waitingCount: number;
  connectionNote: string;
  onNotePress: () => void;
  /** The first chats are there, or failed to come. */
  onListed: () => void;
  goBack: () => void;
  onSignOut: () => void;
}

/** What a member with a connected chat client sees. It holds no state of its own. */
export function ChatArea(props: ChatAreaProps) {
  const style = chatStyleFor(useColorScheme());
  const overlay = useMemo(() => ({ style }), [style]);
  return (
    <HiddenProvider value={props.hiddenIds}>
      <OverlayProvider value={overlay} accessibility={ACCESSIBILITY}>
        <Chat client={props.client} style={style}>
          <CurrentScreen {...props} />
        </Chat>
      </OverlayProvider>
    </HiddenProvider>
  );
}

function CurrentScreen({
  screen,
  setScreen,
  me,
  client,
  video,
  waitingCount,
  connectionNote,
  onNotePress,
  onListed,
  goBack,
  onSignOut,
}: ChatAreaProps) {
  const open = useCallback((channel: ChatChannel) => setScreen({ at: 'chat', channel }), [setScreen]);
  const { setOverlay } = useOverlayContext();
  // A pressed notification opens its chat also while a picture fills the screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of screen closes it
  useEffect(() => setOverlay('none'), [screen, setOverlay]);

  switch (screen.at) {
    case 'chat':
    case 'info': {
      const { channel } = screen;
      const isCovered = screen.at === 'info';
      return (
        <View style={s.fill}>
          {/* Under its info page it stays as it is, so that whoever comes back reads on where they were. */}
          <ChatScreen
            key={channel.cid}
            channel={channel}
            me={me}
            video={video}
            isCovered={isCovered}
            onBack={goBack}
            onInfo={() => setScreen({ at: 'info', channel })}
          />
          {isCovered && (
            <View style={styles.cover}>
              <ChatInfo
                channel={channel}
                client={client}
                me={me}
                onBack={goBack}
                onLeft={() => setScreen(HOME)}
              />
            </View>
          )}
        </View>
      );
    }
    case 'settings':
      return <Settings client={client} me={me} onBack={goBack} onSignOut={onSignOut} />;
    case 'calls':
      return <RecentCalls video={video} me={me} onBack={goBack} />;
    case 'new':
      return <NewChat client={client} me={me} onBack={goBack} open={open} />;
    default:
      return (
        <HomePage
          admin={me.admin}
          waitingCount={waitingCount}
          note={connectionNote}
          onNotePress={onNotePress}
          setScreen={setScreen}
        >
          <ChatList client={client} me={me} open={open} onListed={onListed} />
        </HomePage>
      );
  }
}

const styles = StyleSheet.create({ cover: { ...StyleSheet.absoluteFill, backgroundColor: C.page } });
