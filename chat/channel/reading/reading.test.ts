import type { Message } from '../../../clients/chat';
import { type Report, type Screen, takeReport, UNOPENED } from './reading';

const at = (time: number, status = 'received') => ({ created_at: time, id: `${time}`, status }) as Message;

/** A chat of ten messages, each named by its time, with the newest four on screen. */
function openChat(opened: Report = { due: 'at once', type: 'opened' }, count = 2) {
  const screen: Screen = { messages: [], showsNewest: false };
  const known = {
    isKeptUnread: false,
    isLed: false,
    isReaderThere: true,
    newestId: '10',
    now: 0,
    screen,
    shownAfter: 10 - count,
    shownUnread: 0,
  };
  let reading = UNOPENED;
  let newest = 10;
  let readUntil = newest - count;
  let goneUntil = 0;
  let isStartLoaded = true;

  function report(given: Report) {
    const unread = newest - readUntil;
    const firstUnread = unread > 0 && isStartLoaded ? at(Math.max(readUntil, goneUntil) + 1) : undefined;
    const { verdict, ...next } = takeReport(reading, given, {
      ...known,
      firstUnread,
      newestAt: newest,
      readUntil,
      unread,
    });
    reading = next.reading;
    if (verdict.separator === 'moves') Object.assign(known, { shownAfter: readUntil, shownUnread: unread });
    if (verdict.marks) readUntil = newest;
    if (verdict.separator === 'goes') known.shownUnread = 0;
  }

  function see(from: number, to = newest, unsent: Message[] = []) {
    const messages = [...unsent, ...Array.from({ length: to - from + 1 }, (_, index) => at(to - index))];
    known.screen = { messages, showsNewest: to === newest };
    if (unsent[0]) known.newestId = unsent[0].id;
    report({ type: 'on screen' });
  }

  const chat = {
    known,
    report,
    see,
    arrive(count = 1, isOwn = false) {
      for (let message = 0; message < count; message++) {
        known.newestId = `${++newest}`;
        report({ isOwn, type: 'arrived' });
      }
    },
    miss(count: number) {
      newest += count;
      known.newestId = `${newest}`;
      report({ type: 'reconnected' });
    },
    /** So many that only the newest page is loaded. */
    missMany(count: number) {
      isStartLoaded = false;
      chat.miss(count);
    },
    /** By a press, not by hand. */
    leadTo(from: number, to: number) {
      known.isLed = true;
      see(from, to);
      known.isLed = false;
    },
    loseUntil(time: number) {
      goneUntil = time;
    },
    loseNewest() {
      known.newestId = `${--newest}`;
    },
    setThere(isThere: boolean) {
      known.isReaderThere = isThere;
      report({ type: 'presence' });
    },
    state: () => ({ separator: known.shownUnread, unread: newest - readUntil }),
  };
  see(7);
  known.shownUnread = count;
  report(opened);
  return chat;
}

type Chat = ReturnType<typeof openChat>;

const READ = { separator: 0, unread: 0 };

test.each<[string, (chat: Chat) => void, ReturnType<Chat['state']>]>([
  ['what it opens with is read, and stays marked', () => {}, { separator: 2, unread: 0 }],
  ['what comes is not read before its row is seen', (chat) => chat.arrive(), { separator: 2, unread: 1 }],
  [
    'what comes to a reader at the end is read, and ends the separator',
    (chat) => {
      chat.arrive();
      chat.see(8);
    },
    READ,
  ],
  [
    'what comes above an own message that is still on its way is read, too',
    (chat) => {
      chat.arrive();
      chat.see(8, 11, [at(10.5, 'sending')]);
    },
    READ,
  ],
  [
    'an own message leaves the separator',
    (chat) => {
      chat.arrive(1, true);
      chat.see(8);
    },
    { separator: 2, unread: 0 },
  ],
  [
    'what comes in a burst counts only from its first message on',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
    },
    { separator: 20, unread: 20 },
  ],
  [
    'whoever then scrolls up to the first has seen them all',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.see(17, 20);
      chat.miss(0);
      chat.see(10, 14);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'whoever is led to the first has seen them all at the end, also if the first has gone meanwhile',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.leadTo(10, 14);
      expect(chat.state().unread).toBe(20);
      chat.loseUntil(12);
      chat.see(27);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'whoever is led to the first has seen them all once they come to what they saw at the end',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.leadTo(10, 14);
      chat.see(20, 26);
      expect(chat.state().unread).toBe(20);
      chat.see(24, 27);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'what they saw further up before they were led there counts, too',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.see(20, 23);
      chat.see(27);
      chat.leadTo(10, 14);
      chat.see(15, 19);
      expect(chat.state().unread).toBe(20);
      chat.see(17, 21);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'whoever is led to the first, and misses so many that a gap opens, has not seen what lies in it',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.leadTo(10, 14);
      chat.missMany(300);
      chat.see(310, 314);
      chat.see(327);
    },
    { separator: 320, unread: 320 },
  ],
  [
    'whoever is led only a little further up has seen them all',
    (chat) => {
      chat.arrive(6);
      chat.see(13);
      chat.leadTo(10, 13);
    },
    { separator: 6, unread: 0 },
  ],
  [
    'whoever scrolls up has seen them all, also if the newest has gone meanwhile',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.loseNewest();
      chat.see(10, 14);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'whoever leaps over them and comes back to the first has not',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.see(1, 4);
      chat.see(10, 14);
    },
    { separator: 20, unread: 20 },
  ],
  [
    'nor has who goes up while more comes',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.see(17, 20);
      chat.arrive();
      chat.see(10, 14);
    },
    { separator: 20, unread: 21 },
  ],
  [
    'whoever closes the notice on the way up has done with them',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.see(17, 20);
      chat.report({ type: 'dismissed' });
    },
    READ,
  ],
  [
    'whoever closes it on the way down has yet to see the rest',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.leadTo(17, 20);
      chat.report({ type: 'dismissed' });
      expect(chat.state().unread).toBe(20);
      chat.see(27);
    },
    { separator: 20, unread: 0 },
  ],
  [
    'whoever closes a notice that has outlasted its messages has yet to see the next ones',
    (chat) => {
      chat.report({ type: 'dismissed' });
      chat.arrive(20);
      chat.see(27);
    },
    { separator: 20, unread: 20 },
  ],
  [
    'whoever closes the notice after a long absence does without what lies in the gap, also when one more comes',
    (chat) => {
      chat.missMany(300);
      chat.see(300, 304);
      chat.report({ type: 'dismissed' });
      chat.arrive();
      chat.see(308);
    },
    { separator: 2, unread: 0 },
  ],
  [
    'whoever writes or reacts shows that they see the end',
    (chat) => {
      chat.arrive(20);
      chat.see(27);
      chat.report({ type: 'touched' });
    },
    { separator: 20, unread: 0 },
  ],
  [
    'a word of long ago shows nothing',
    (chat) => {
      chat.report({ type: 'touched' });
      chat.arrive(20);
      chat.known.now = 10_000;
      chat.see(27);
    },
    { separator: 20, unread: 20 },
  ],
  [
    'what was missed is read like what comes',
    (chat) => {
      chat.miss(1);
      chat.see(8);
    },
    READ,
  ],
  ['a reconnection without news ends the separator of a reader at the end', (chat) => chat.miss(0), READ],
  [
    'a reconnection leaves it to a reader further up',
    (chat) => {
      chat.see(1, 4);
      chat.miss(0);
    },
    { separator: 2, unread: 0 },
  ],
  [
    'nothing is read while nobody is there, however it comes',
    (chat) => {
      chat.setThere(false);
      chat.arrive();
      chat.miss(1);
      chat.see(9);
      chat.report({ type: 'touched' });
    },
    { separator: 2, unread: 2 },
  ],
  [
    'who comes back reads what stands there',
    (chat) => {
      chat.setThere(false);
      chat.arrive();
      chat.see(8);
      chat.setThere(true);
    },
    { separator: 2, unread: 0 },
  ],
  [
    'what the user marked unread stays so, until they close the notice',
    (chat) => {
      chat.known.isKeptUnread = true;
      chat.arrive();
      chat.see(8);
      expect(chat.state().unread).toBe(1);
      chat.report({ type: 'dismissed' });
    },
    READ,
  ],
  [
    'the way to the newest message reads all before it',
    (chat) => {
      chat.see(1, 4);
      chat.arrive(20);
      chat.report({ type: 'went to newest' });
    },
    { separator: 2, unread: 0 },
  ],
])('%s', (_, happen, state) => {
  const chat = openChat();
  happen(chat);
  expect(chat.state()).toEqual(state);
});

test.each<[string, Report]>([
  ['that does not read it', { type: 'opened' }],
  ['further up', { due: 'once seen', type: 'opened' }],
])('an opening %s leaves it unread', (_, opened) => {
  const chat = openChat(opened, 6);
  expect(chat.state().unread).toBe(6);
  chat.arrive();
  chat.see(8);
  expect(chat.state().unread).toBe(7);
  chat.see(4, 7);
  chat.see(8);
  expect(chat.state().unread).toBe(0);
});

test.each([
  ['is read when they come', 0, 0],
  ['is not when more has come than shows', 20, 22],
])('a chat that is opened with nobody there %s', (_, count, unread) => {
  const chat = openChat({ type: 'opened' });
  chat.setThere(false);
  chat.report({ due: 'at once', type: 'opened' });
  chat.arrive(count);
  chat.see(7 + count);
  expect(chat.state().unread).toBe(2 + count);
  chat.setThere(true);
  expect(chat.state().unread).toBe(unread);
});
