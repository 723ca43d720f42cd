/*
 * Passes a channel list's paginator down to the views inside it. React redraws the hook's readers
 * when the provider gets another value object, not when the paginator changes within the same one.
 */
import type { ChannelPaginator } from '../../../clients/chat';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

/** What the channel list hands to its rows and indicators. */
export interface ChannelsContextValue {
  paginator: ChannelPaginator;
}

const MISSING = withDocumentation(
  'The useChannelsContext hook was called outside of the ChannelsContext provider. Make sure you have configured ChannelList component correctly',
);

export const ChannelsContext = createScopedContext<ChannelsContextValue>('ChannelsContext');
export const ChannelsProvider = ChannelsContext.Provider;
export const useChannelsContext = () => useRequiredContext(ChannelsContext, MISSING);
