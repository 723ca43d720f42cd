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

/** The kit promises that one can rejoin at any time, which holds for no group here. */
export const askBeforeLeaving: GetChannelActionItems = ({ context: { actions, channel }, defaultItems }) =>
  defaultItems.map((item) => {
    if (item.id !== 'leave') return item;
    const leave: typeof item.action = (callbacks) =>
      confirm({ ...leavingQuestion(channel), onConfirm: () => actions.leave(callbacks) });
    return { ...item, action: leave };
  });
