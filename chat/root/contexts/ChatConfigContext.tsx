import { type PropsWithChildren, useContext } from 'react';
import { FILES_PATH, type Message, type MessageAttachment } from '../../../clients/chat';
import { createScopedContext } from './scopedContext';

export interface PlaybackStart {
  attachment: MessageAttachment;
  markPlayed: () => void;
  message: Message;
  player: unknown;
}

export interface ChatConfigContextValue {
  /** Runs when a recording or video starts, in place of marking it played; its answer goes back to the player. */
  handlePlaybackStarted?: ((start: PlaybackStart) => boolean) | null;
  /** Picture addresses that contain one of these texts accept resize parameters. */
  resizableCDNHosts?: string[];
}

// Each circle has a host of its own, so the service's pictures are known by their path.
export const chatConfigContextDefaultvalue: ChatConfigContextValue = { resizableCDNHosts: [FILES_PATH] };

export const ChatConfigContext = createScopedContext('ChatConfigContext', chatConfigContextDefaultvalue);
export const useChatConfigContext = () => useContext(ChatConfigContext);

export function ChatConfigProvider({
  children,
  value,
}: PropsWithChildren<{ value?: ChatConfigContextValue | null }>) {
  return <ChatConfigContext value={value ?? chatConfigContextDefaultvalue}>{children}</ChatConfigContext>;
}
