import type { ChatUser } from '../../../clients/chat';
import type { Translator } from '../../root/i18n/translator';
import { askToBlock } from '../../root/questions';
import type { Icons } from '../../ui/icons/defaultIcons';
import type { IconComponent } from '../../ui/icons/IconProps';
import { actionIcon, muteActionIcon } from './ChannelActionsIcon';
import type { ActionCallbacks } from './operations';
import type { UserActions } from './useUserActions';

export interface ChannelActionItem {
  /** Runs the operation, at once or after its confirmation. */
  action: (callbacks?: ActionCallbacks) => unknown;
  Icon: IconComponent;
  id: string;
  label: string;
  /** Without one the item shows behind the swiped row and in the sheet. */
  placement?: 'sheet' | 'swipe';
  type: 'destructive' | 'standard';
}

/** Lets an app drop, reorder, change or add items. */
export type ActionItemsChooser<Context> = (options: {
  context: Context;
  defaultItems: ChannelActionItem[];
}) => ChannelActionItem[];

interface UserItemsContext {
  actions: UserActions;
  icons: Icons;
  isBlocked?: boolean;
  t: Translator;
  /** Read when it is needed: someone may have a new name by the time an item is chosen. */
  getUser: () => ChatUser | undefined;
  userMuteActive: boolean;
}

/** What is offered about one person, in a direct chat as among the members of a group. */
export function buildUserItems(context: UserItemsContext): ChannelActionItem[] {
  const { actions, getUser, icons, isBlocked, t, userMuteActive } = context;
  const blockUserWithConfirmation = (callbacks?: ActionCallbacks) =>
    askToBlock(t, getUser(), () => actions.blockUser(callbacks));
  return [
    {
      action: userMuteActive ? actions.unmuteUser : actions.muteUser,
      Icon: muteActionIcon(icons, userMuteActive),
      id: 'muteUser',
      label: userMuteActive
        ? t('message.unmuteUser.label', 'Unmute User')
        : t('message.muteUser.label', 'Mute User'),
      type: 'standard',
    },
    {
      action: isBlocked ? actions.unblockUser : blockUserWithConfirmation,
      Icon: actionIcon(icons.BlockUser),
      id: 'block',
      label: isBlocked
        ? t('message.unblockUser.label', 'Unblock User')
        : t('message.blockUser.label', 'Block User'),
      type: isBlocked ? 'standard' : 'destructive',
    },
  ];
}
