import { type Message, msToNs, type UnreadSnapshot } from '../../../clients/chat';
import { makeMessage } from '../../../clients/chat/testing';
import { getGroupStyle } from './groupStyles';
import { getDateSeparatorValue, isFirstUnread } from './separators';

const NOON = new Date(2026, 4, 12, 12).getTime();
const DAY = 24 * 60;
const at = (minutes: number) => msToNs(NOON + minutes * 60_000);

const said = (userId: string | undefined, minutes: number, patch: Partial<Message> = {}): Message => ({
  ...makeMessage(),
  created_at: at(minutes),
  id: `at ${minutes}`,
  user: userId ? { id: userId } : undefined,
  ...patch,
});

function stylesOf(
  messages: Message[],
  { hideDateSeparators = false, maxTime = undefined as number | undefined },
) {
  return messages.flatMap((message, index) => {
    const [previousMessage, nextMessage] = [messages[index - 1], messages[index + 1]];
    return getGroupStyle({
      dateSeparatorDate: getDateSeparatorValue({ hideDateSeparators, message, previousMessage }),
      maxTimeBetweenGroupedMessages: maxTime,
      message,
      nextMessage,
      nextMessageDateSeparatorDate: getDateSeparatorValue({ message: nextMessage, previousMessage: message }),
      previousMessage,
    });
  });
}

const ben = (minutes: number, patch?: Partial<Message>) => said('ben', minutes, patch);

test.each<[string, Message[], string, Parameters<typeof stylesOf>[1]?]>([
  ['another sender', [ben(0), ben(1), ben(2), said('zoe', 3)], 'top middle bottom single'],
  ['a new day', [ben(0), ben(1), ben(DAY), ben(DAY + 1)], 'top bottom top bottom'],
  [
    'a hidden new day',
    [ben(0), ben(DAY), ben(DAY + 1)],
    'single middle bottom',
    { hideDateSeparators: true },
  ],
  ['a long pause', [ben(0), ben(2), ben(2.5)], 'single middle bottom', { maxTime: 60_000 }],
  ['an edit', [ben(0), ben(1, { message_text_updated_at: at(5) }), ben(2), ben(3)], 'top bottom top bottom'],
  ['an error', [ben(0), ben(1, { type: 'error' }), ben(2)], 'single single single'],
  ['a system message', [ben(0), ben(1, { type: 'system' }), ben(2)], 'single middle single'],
  ['no sender', [said(undefined, 0), said(undefined, 1)], 'single single'],
])('a run ends at %s', (_, messages, expected, options = {}) => {
  expect(stylesOf(messages, options).join(' ')).toBe(expected);
});

const read = { firstUnreadMessageId: null, lastReadAt: at(1), lastReadMessageId: 'at 1', unreadCount: 2 };

test.each<[string, UnreadSnapshot, string[]]>([
  ['after the last read time', { ...read, lastReadAt: at(0), lastReadMessageId: 'gone' }, ['at 1']],
  ['on an own message right after the last read one', read, ['at 2']],
  ['on no other own message', { ...read, lastReadMessageId: 'gone' }, []],
  ['on the message marked unread', { ...read, firstUnreadMessageId: 'at 3' }, ['at 3']],
  ['never on the oldest loaded row', { ...read, firstUnreadMessageId: 'at 0' }, []],
  ['nowhere when all is read', { ...read, unreadCount: 0 }, []],
])('the unread separator stands %s', (_, snapshot, expected) => {
  const messages = [ben(0), ben(1), said('anna', 2), ben(3)];
  const marked = messages.filter((message, index) =>
    isFirstUnread(snapshot, {
      isOwn: message.user?.id === 'anna',
      message,
      previousMessage: messages[index - 1],
    }),
  );
  expect(marked.map(({ id }) => id)).toEqual(expected);
});
