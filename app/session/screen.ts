import type { ChatChannel, DravelChat } from '../../clients/chat';

export type Screen =
  { at: 'chats' | 'settings' | 'calls' | 'new' | 'people' } | { at: 'chat' | 'info'; channel: ChatChannel };

export const HOME: Screen = { at: 'chats' };

export const stepBack = (screen: Screen): Screen =>
  screen.at === 'info' ? { at: 'chat', channel: screen.channel } : HOME;

/**
 * A channel belongs to the client that made it: under another client the open one is taken anew.
 * It is empty until the chat screen has loaded it, so its info page has nothing to show.
 */
export function withClient(screen: Screen, client: DravelChat | undefined): Screen {
  if (!('channel' in screen)) return screen;
  const { id } = screen.channel;
  return client && id ? { at: 'chat', channel: client.channel('messaging', id) } : HOME;
}
