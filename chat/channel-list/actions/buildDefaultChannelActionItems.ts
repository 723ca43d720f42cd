/*
 * Builds the default list of actions for a channel from facts and operations that the caller has
 * gathered. The builder fills in the icons, picks the wording for a direct chat or a group and
 * passes this context to one small function per item. It holds no state and reads no hooks, so the
 * items reflect the moment of the call and have to be built again when a fact changes. Leaving and
 * deleting go through a question first, and the operation runs from its button.
 */
import type { ChatChannel } from '../../../clients/chat';
import type { Translator } from '../../root/i18n/translator';
import { ask } from '../../root/questions';
import { defaultIcons, type Icons } from '../../ui/icons/defaultIcons';
import { actionIcon, muteActionIcon } from './ChannelActionsIcon';
import { getOtherUserInDirectChannel } from './channelFacts';
import { buildUserItems, type ChannelActionItem } from './items';
import type { ChannelActions } from './useChannelActions';

export interface ChannelActionItemContext {
  actions: ChannelActions;
  channel: ChatChannel;
  /** The channel's own mute; a muted member does not count. */
  channelMuteActive: boolean;
  icons?: Icons;
  isArchived: boolean;
  /** Absent in a group. */
  isBlocked?: boolean;
  isDirectChat: boolean;
  isPinned: boolean;
  surface?: 'details' | 'list';
  t: Translator;
  userMuteActive: boolean;
}

/**
 * The context once completed: the icons are no longer optional, and the texts are already chosen.
 */
type Context = ChannelActionItemContext & { icons: Icons; texts: ReturnType<typeof chatTexts> };

const chatTexts = (t: Translator) => ({
  delete: t('channel.deleteChat.label', 'Delete Chat'),
  deleteQuestion: t(
    'channel.deleteChat.confirm.text',
    "Are you sure you want to delete this chat? This can't be undone.",
  ),
  deleteTitle: t('channel.deleteChat.title', 'Delete chat'),
  leave: t('channel.leaveChat.label', 'Leave Chat'),
  mute: t('channel.muteChat.label', 'Mute Chat'),
  pin: t('channel.pinChat.label', 'Pin Chat'),
  unmute: t('channel.unmuteChat.label', 'Unmute Chat'),
  unpin: t('channel.unpinChat.label', 'Unpin Chat'),
});

/**
 * Typed after `chatTexts`, so a text added there has to be added here too before the code
 * compiles.
 */
const groupTexts: typeof chatTexts = (t) => ({
  delete: t('channel.deleteGroup.label', 'Delete Group'),
  deleteQuestion: t(
    'channel.deleteGroup.confirm.text',
    "Are you sure you want to delete this group? This can't be undone.",
  ),
  deleteTitle: t('channel.deleteGroup.title', 'Delete group'),
  leave: t('channel.leaveGroup.label', 'Leave Group'),
  mute: t('channel.muteGroup.label', 'Mute Group'),
  pin: t('channel.pinGroup.label', 'Pin Group'),
  unmute: t('channel.unmuteGroup.label', 'Unmute Group'),
  unpin: t('channel.unpinGroup.label', 'Unpin Group'),
});

/**
 * Action, icon and label all turn on the same flag, so they have to change together. This item
 * names its own placement; the others get theirs from the builder.
 */
const muteItem = ({ actions, channelMuteActive, icons, texts }: Context): ChannelActionItem => ({
  action: channelMuteActive ? actions.unmuteChannel : actions.muteChannel,
  Icon: muteActionIcon(icons, channelMuteActive),
  id: 'mute',
  label: channelMuteActive ? texts.unmute : texts.mute,
  placement: 'swipe',
  type: 'standard',
});

const pinItem = ({ actions, icons, isPinned, texts }: Context): ChannelActionItem => ({
  action: isPinned ? actions.unpin : actions.pin,
  Icon: actionIcon(isPinned ? icons.Unpin : icons.Pin),
  id: 'pin',
  label: isPinned ? texts.unpin : texts.pin,
  type: 'standard',
});

/**
 * The channel's own name comes first. Without one, a direct chat uses the other person's name,
 * then their id, then an empty text, while a group gives "messages from this group."
 */
function leaveQuestion({ channel, isDirectChat, t }: Context) {
  const other = getOtherUserInDirectChannel(channel)?.user;
  const otherwise = isDirectChat
    ? other?.name || other?.id || ''
    : t('channel.leave.confirm.groupName.text', 'this group');
  return t(
    'channel.leave.confirm.text',
    "You'll stop receiving messages from {{ name }}. You can rejoin anytime.",
    { name: channel.data?.custom?.name || otherwise },
  );
}

function leaveItem(context: Context): ChannelActionItem {
  const { actions, icons, t, texts } = context;
  // The question is worded when the item is pressed, not when it is built, so a name changed in
  // between is the one shown.
  const leaveWithConfirmation: ChannelActionItem['action'] = (callbacks) =>
    ask(t, texts.leave, leaveQuestion(context), {
      // `actions` belongs to the channel for which the item was built, so an answer given after
      // the screen has moved on still concerns that chat.
      onPress: () => actions.leave(callbacks),
      style: 'destructive',
      text: t('channel.leave.confirm.label', 'Leave'),
    });
  return {
    action: leaveWithConfirmation,
    Icon: actionIcon(icons.ArrowBoxLeft),
    id: 'leave',
    label: texts.leave,
    type: 'destructive',
  };
}

const deleteItem = ({ actions, icons, t, texts }: Context): ChannelActionItem => ({
  action: (callbacks) =>
    ask(t, texts.deleteTitle, texts.deleteQuestion, {
      // The callbacks go to the deletion itself; dismissing the question does not call them here.
      onPress: () => actions.deleteChannel(callbacks),
      style: 'destructive',
      text: t('message.deleteMessageConfirm.label', 'Delete'),
    }),
  Icon: actionIcon(icons.Delete),
  id: 'deleteChannel',
  label: texts.delete,
  type: 'destructive',
});

export function buildDefaultChannelActionItems(given: ChannelActionItemContext): ChannelActionItem[] {
  const { channel, icons = defaultIcons, isDirectChat, surface, t } = given;
  // `icons` comes after the spread, so that the default replaces an absent or undefined one.
  const context = { ...given, icons, texts: isDirectChat ? chatTexts(t) : groupTexts(t) };
  const creator = channel.data?.created_by;
  // A function instead of a value, so that the user items can look the person up when they are
  // pressed.
  const getUser = () => getOtherUserInDirectChannel(channel)?.user;
  // This order is the order of the result. The pin is left out among the details, the user items
  // need a direct chat, and deleting is for the creator; a channel without a known creator has no
  // delete item.
  const sheetItems = [
    ...(surface === 'details' ? [] : [pinItem(context)]),
    ...(isDirectChat ? buildUserItems({ ...context, getUser }) : []),
    leaveItem(context),
    ...(creator && creator.id === channel.getClient().userId ? [deleteItem(context)] : []),
  ];
  // The mute stays outside the mapping, which would overwrite its swipe placement with the sheet.
  return [muteItem(context), ...sheetItems.map((item) => ({ ...item, placement: 'sheet' as const }))];
}
