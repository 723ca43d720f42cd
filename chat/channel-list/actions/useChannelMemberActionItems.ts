/*
 * Builds the list of what the current user can do with one member of a channel. The hook gathers
 * state and actions into a context, the builder makes the default items from it, and the app's
 * chooser may change them. Muting and blocking act through the user's actions, while removal acts
 * through those of the channel.
 */
import { useMemo } from 'react';
import type { ChatChannel, Member } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import type { Translator } from '../../root/i18n/translator';
import { ask } from '../../root/questions';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { defaultIcons, type Icons } from '../../ui/icons/defaultIcons';
import { actionIcon } from './ChannelActionsIcon';
import { useChannelOwnCapabilities } from './channelFacts';
import { type ActionItemsChooser, buildUserItems, type ChannelActionItem } from './items';
import { useIsUserBlocked } from './relations';
import { type ChannelActions, useChannelActions } from './useChannelActions';
import { type UserActions, useUserActions } from './useUserActions';

export interface ChannelMemberActionItemContext {
  channel: ChatChannel;
  channelActions: ChannelActions;
  /**
   * Optional for callers that use the builder without the hook: it then falls back to the default
   * icons.
   */
  icons?: Icons;
  isBlocked: boolean;
  isCurrentUser: boolean;
  member: Member;
  ownCapabilities?: string[];
  t: Translator;
  userActions: UserActions;
  userMuteActive: boolean;
}

export type GetChannelMemberActionItems = ActionItemsChooser<ChannelMemberActionItemContext>;

export const getChannelMemberActionItems: GetChannelMemberActionItems = ({ defaultItems }) => defaultItems;

/**
 * The item itself only asks. The removal is handed to `ask` as the handler of the "Remove" button,
 * and its outcome is reported by the channel action.
 */
function removeItem({ channelActions, member, t }: ChannelMemberActionItemContext, icons: Icons) {
  const label = t('channel.removeUser.label', 'Remove User');
  const action = () => {
    // Read when the item is chosen. A member without a user id cannot be removed, so not even the
    // question is put.
    const id = member.user?.id;
    if (!id) return;
    const question = t(
      'channel.removeUser.confirm.text',
      'Are you sure you want to remove this member from the channel?',
    );
    ask(t, label, question, {
      onPress: () => channelActions.removeMembers([id]),
      style: 'destructive',
      text: t('channel.removeUser.confirm.label', 'Remove'),
    });
  };
  return {
    action,
    Icon: actionIcon(icons.UserDelete),
    id: 'removeMember',
    label,
    type: 'destructive',
  } as const;
}

export function buildDefaultChannelMemberActionItems(
  context: ChannelMemberActionItemContext,
): ChannelActionItem[] {
  const { icons = defaultIcons, isCurrentUser, member, ownCapabilities, userActions } = context;
  // Nobody is offered to mute, block or remove themselves. The app's chooser still runs and can
  // add items to the empty list.
  if (isCurrentUser) return [];
  // `icons` must follow the spread: otherwise an undefined one in the context would replace the
  // fallback. The getter puts off reading the user until the question about blocking needs a name.
  const items = buildUserItems({ ...context, actions: userActions, getUser: () => member.user, icons });
  // While the capabilities are unknown this counts as not allowed, and only the mute and block
  // items remain. With the capability, removal is added as the third and last.
  return ownCapabilities?.includes('update-channel-members') ? [...items, removeItem(context, icons)] : items;
}

export interface ChannelMemberActionItemsOptions {
  channel: ChatChannel;
  getChannelMemberActionItems?: GetChannelMemberActionItems | null;
  member: Member;
}

/** What can be done with one member of the channel. */
export function useChannelMemberActionItems({
  channel,
  getChannelMemberActionItems: given,
  member,
}: ChannelMemberActionItemsOptions): ChannelActionItem[] {
  const choose = given ?? getChannelMemberActionItems;
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const channelActions = useChannelActions(channel);
  // Bound to the member's user, so that muting and blocking also work in a group, where the
  // channel's own actions look for the other person of a direct chat.
  const userActions = useUserActions(member.user);
  const ownCapabilities = useChannelOwnCapabilities(channel);
  const userMuteActive = useUserMuteActive(member.user);
  const isBlocked = useIsUserBlocked(member.user?.id);

  // `isCurrentUser` is worked out inside from `member` and `channel`, which are both dependencies,
  // and so needs no entry of its own.
  return useMemo(() => {
    const context = {
      channel,
      channelActions,
      icons,
      isBlocked,
      isCurrentUser: member.user?.id === channel.getClient().userId,
      member,
      ownCapabilities,
      t,
      userActions,
      userMuteActive,
    };
    return choose({ context, defaultItems: buildDefaultChannelMemberActionItems(context) });
  }, [
    channel,
    channelActions,
    choose,
    icons,
    isBlocked,
    member,
    ownCapabilities,
    t,
    userActions,
    userMuteActive,
  ]);
}
