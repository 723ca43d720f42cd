import type { GetChannelActionItems } from '../../chat';
import type { ChatChannel } from '../../clients/chat';
import { TEXTS } from '../texts';
import { confirm } from '../ui/confirm';
import { isDirect, lostPersonIn } from './directChat';

/** What `confirm` asks before the member leaves the chat. */
export function leavingQuestion(channel: ChatChannel) {
  const { chat, group, someone } = TEXTS;
  const action = group.leave;
  if (!isDirect(channel)) {
    const isLast = channel.state.getLatestValue().activeMemberCount === 1;
    return { title: group.leaveTitle, message: isLast ? group.leaveLastText : group.leaveText, action };
  }
  const lost = lostPersonIn(channel);
  const message = lost ? chat.leaveLostText(lost.name || someone) : chat.leaveText;
  return { title: chat.leaveTitle, message, action };
}

function deletingQuestion(channel: ChatChannel) {
  const { chat, group } = TEXTS;
  const title = isDirect(channel) ? chat.deleteTitle : group.deleteTitle;
  return { title, message: chat.deleteText, action: chat.delete };
}

/**
 * The kit promises that one can rejoin at any time, which holds for no group here, and does not say that a chat is
 * deleted for everybody.
 */
export const askBeforeLeaving: GetChannelActionItems = ({ context: { actions, channel }, defaultItems }) => {
  const ask: Record<string, (typeof defaultItems)[number]['action']> = {
    deleteChannel: (callbacks) =>
      confirm({ ...deletingQuestion(channel), onConfirm: () => actions.deleteChannel(callbacks) }),
    leave: (callbacks) => confirm({ ...leavingQuestion(channel), onConfirm: () => actions.leave(callbacks) }),
  };
  return defaultItems.map((item) => ({ ...item, action: ask[item.id] ?? item.action }));
};
