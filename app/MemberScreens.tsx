import { useCallback, useState } from 'react';
import type { DravelChat } from '../clients/chat';
import type { MeRecord } from '../clients/protocol';
import { useRenewal } from '../platform';
import { ChatArea } from './ChatArea';
import { callKit } from './calls/callKit';
import { useVideoClient } from './calls/useVideoClient';
import { videoClient } from './calls/videoClient';
import { useHiddenIds } from './hiddenMessages';
import { useMessagePush } from './push/useMessagePush';
import { NotReadyPage } from './screens/NotReadyPage';
import { People } from './screens/People';
import { PlainSettings } from './screens/PlainSettings';
import { useChatClient } from './session/useChatClient';
import { useScreen } from './session/useScreen';
import { useWaitingCount } from './session/useWaitingCount';

interface MemberScreensProps {
  me: MeRecord;
  onSignOut: (client?: DravelChat) => void;
}

/** Owns what lasts while one member is signed in: the two clients, the open screen and what is polled for them. */
export function MemberScreens({ me, onSignOut }: MemberScreensProps) {
  const { client, connectionNote } = useChatClient(me);
  const { screen, setScreen, goBack } = useScreen(client);
  const waitingCount = useWaitingCount(me.admin, screen.at);
  const hiddenIds = useHiddenIds(client !== undefined);
  const push = useMessagePush(client);
  // A browser has yet to fetch the call kit, over the line by which the first chats come.
  const [mayFetch, setMayFetch] = useState(callKit.parts !== undefined);
  if (!mayFetch && screen.at !== 'chats') setMayFetch(true);
  const video = useVideoClient(videoClient, client !== undefined && mayFetch);
  const onListed = useCallback(() => setMayFetch(true), []);
  const CallLayer = callKit.parts?.CallLayer;
  useRenewal(screen);
  const signOut = () => onSignOut(client);

  function currentScreen() {
    if (screen.at === 'people' && me.admin) return <People onBack={goBack} />;
    if (client) {
      return (
        <ChatArea
          screen={screen}
          setScreen={setScreen}
          me={me}
          client={client}
          video={video}
          hiddenIds={hiddenIds}
          waitingCount={waitingCount}
          connectionNote={push.note}
          onNotePress={push.turnOn}
          onListed={onListed}
          goBack={goBack}
          onSignOut={signOut}
        />
      );
    }
    if (screen.at === 'settings') return <PlainSettings me={me} onBack={goBack} onSignOut={signOut} />;
    return <NotReadyPage admin={me.admin} note={connectionNote} setScreen={setScreen} />;
  }

  // The screens stand beside the calls: inside of them they would start anew when the client comes.
  return (
    <>
      {currentScreen()}
      {CallLayer && video && <CallLayer client={video} />}
    </>
  );
}
