import type { GetChannelActionItems } from '../../chat';
import type { ChatChannel } from '../../clients/chat';
import { TEXTS } from '../texts';
import { confirm } from '../ui/confirm';
import { isDirect, lostPersonIn } from './directChat';

function questionFor(channel: ChatChannel) {
  const { chat, group, someone } = TEXTS;
  if (!isDirect(channel)) return { title: group.leaveTitle, message: group.leaveText };
  const lost = lostPersonIn(channel);
  return {
    title: chat.leaveTitle,
    message: lost ? chat.leaveLostText(lost.name || someone) : chat.leaveText,
  };
}

/** The kit promises that one can rejoin at any time, which holds for no group here. */
export const askBeforeLeaving: GetChannelActionItems = ({ context: { actions, channel }, defaultItems }) =>
  defaultItems.map((item) => {
    if (item.id !== 'leave') return item;
    const leave: typeof item.action = (callbacks) =>
      confirm({
        ...questionFor(channel),
        action: TEXTS.group.leave,
        onConfirm: () => actions.leave(callbacks),
      });
    return { ...item, action: leave };
  });
