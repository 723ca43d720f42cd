/*
 * Gathers the present state of a channel from several hooks and turns it into the list of actions
 * on offer. One context object feeds both the default items and the chooser, which has the last
 * word on the list. Without a chooser from the app the defaults pass through unchanged.
 */
import { useMemo } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import {
  buildDefaultChannelActionItems,
  type ChannelActionItemContext,
} from './buildDefaultChannelActionItems';
import {
  getOtherUserInDirectChannel,
  useChannelMembershipState,
  useIsChannelMuted,
  useIsDirectChat,
} from './channelFacts';
import type { ActionItemsChooser, ChannelActionItem } from './items';
import { useIsUserBlocked } from './relations';
import { useChannelActions } from './useChannelActions';

export type GetChannelActionItems = ActionItemsChooser<ChannelActionItemContext>;

export const getChannelActionItems: GetChannelActionItems = ({ defaultItems }) => defaultItems;

export interface ChannelActionItemsOptions extends Pick<ChannelActionItemContext, 'surface'> {
  channel: ChatChannel;
  getChannelActionItems?: GetChannelActionItems | null;
}

/** What can be done with the channel in its present state. */
export function useChannelActionItems({
  channel,
  getChannelActionItems: given,
  surface,
}: ChannelActionItemsOptions): ChannelActionItem[] {
  // Null counts as not given, like undefined. A chooser written inline is a new function at each
  // render and so makes the memo below build the list anew each time.
  const choose = given ?? getChannelActionItems;
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const actions = useChannelActions(channel);
  const membership = useChannelMembershipState(channel);
  const channelMuteActive = useIsChannelMuted(channel).muted;
  const isDirectChat = useIsDirectChat(channel);
  // Read at each render for the two hooks below. The memo depends on the flags they give, not on
  // this object.
  const other = getOtherUserInDirectChannel(channel)?.user;
  const userMuteActive = useUserMuteActive(other);
  const isOtherBlocked = useIsUserBlocked(other?.id);

  return useMemo(() => {
    // `isBlocked` stays undefined outside a direct chat, where it would refer to no one person. Of
    // the membership's two timestamps it matters only whether they are set.
    const context = {
      actions,
      channel,
      channelMuteActive,
      icons,
      isArchived: !!membership?.archived_at,
      isBlocked: isDirectChat ? isOtherBlocked : undefined,
      isDirectChat,
      isPinned: !!membership?.pinned_at,
      surface,
      t,
      userMuteActive,
    };
    return choose({ context, defaultItems: buildDefaultChannelActionItems(context) });
  }, [
    actions,
    channel,
    channelMuteActive,
    choose,
    icons,
    isDirectChat,
    isOtherBlocked,
    membership,
    surface,
    t,
    userMuteActive,
  ]);
}

/** Of two items with one id the later one wins. */
export function useChannelActionItemsById(options: ChannelActionItemsOptions) {
  const items = useChannelActionItems(options);
  // A lookup by an id that the chooser dropped gives undefined.
  return useMemo(() => Object.fromEntries(items.map((item) => [item.id, item])), [items]);
}
