import type { ChatChannel } from '../../../clients/chat';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

export interface ChannelContextValue {
  allowDateSeparatorForSystemMessages: boolean;
  channel: ChatChannel;
  /** The channel is frozen. */
  disabled: boolean;
  enableMessageGroupingByUser: boolean;
  /** A new reaction replaces the user's other reactions to that message. */
  enforceUniqueReaction: boolean;
  /** True while the screen is still on its way to a focused or the first unread message. */
  hasPendingInitialTargetLoad?: () => boolean;
  hideDateSeparators: boolean;
  hideStickyDateHeader: boolean;
  /** With false the screen does not load the channel itself. */
  initializeOnMount?: boolean;
  /** Messages further apart than this many milliseconds are not grouped. */
  maxTimeBetweenGroupedMessages?: number;
}

const MISSING = withDocumentation(
  'The useChannelContext hook was called outside of the ChannelContext provider. Make sure you have configured Channel component correctly',
);

export const ChannelContext = createScopedContext<ChannelContextValue>('ChannelContext');
export const ChannelProvider = ChannelContext.Provider;
export const useChannelContext = () => useRequiredContext(ChannelContext, MISSING);
