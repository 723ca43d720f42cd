import { useCallback, useEffect, useState } from 'react';
import type { ChatChannel, DravelChat } from '../../clients/chat';
import { onBackPress } from '../../platform';
import { followPressedChats } from '../push/pressedChat';
import { goOnPicking } from './picking';
import { HOME, stepBack, withClient } from './screen';

/** Which screen a member has open, and the way back from it. */
export function useScreen(client: DravelChat | undefined) {
  const [screen, setScreen] = useState(HOME);
  const goBack = useCallback(() => setScreen(stepBack), []);

  // Done while drawing, so that no screen ever sees the new client with a channel of the old one.
  const [screenClient, setScreenClient] = useState(client);
  if (client !== screenClient) {
    setScreenClient(client);
    setScreen(withClient(screen, client));
  }

  useEffect(
    () =>
      client &&
      followPressedChats(client.user?.id, (id) =>
        setScreen({ at: 'chat', channel: client.channel('messaging', id) }),
      ),
    [client],
  );

  useEffect(() => {
    const open = (channel: ChatChannel) =>
      setScreen((current) => (current.at === 'chats' ? { at: 'chat', channel } : current));
    if (client) void goOnPicking(client, open);
  }, [client]);

  useEffect(
    () =>
      onBackPress(() => {
        if (screen.at === 'chats') return false;
        goBack();
        return true;
      }),
    [screen, goBack],
  );

  // A chat that was deleted, or from which someone removed the member, has nothing left to show.
  const channel = 'channel' in screen ? screen.channel : undefined;
  useEffect(
    () =>
      channel?.state.subscribe(({ pendingDisposal }) => {
        if (pendingDisposal) setScreen(HOME);
      }),
    [channel],
  );

  return { screen, setScreen, goBack };
}
