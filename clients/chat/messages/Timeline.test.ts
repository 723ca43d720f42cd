/*
 * Checks what the message history relies on: which positions a page proves complete, how a
 * timeline joins stretches and orders its messages, and how two records of one message merge. Page
 * bounds and merging run as tables of cases, while the tests in between put stretches and messages
 * into a fresh timeline and read back what it holds.
 */
import type { MessagePage, MessageRecord, PageAnchor } from '../../protocol';
import type { Message } from '../records';
import { mergeRecords } from './ChannelMessages';
import { HEAD, START, stretchOf, Timeline } from './Timeline';

const record = (fields: Partial<MessageRecord>) => ({ id: 'm', ...fields }) as MessageRecord;
/**
 * Only the id is filled in, which is all that `put` and `within` read of a message.
 */
const placed = (id: string, position: number) => ({ message: { id } as Message, position });
const idsOf = (timeline: Timeline) =>
  timeline.within({ from: START, to: HEAD }).map(({ message }) => message.id);

// With `before: 20` the upper bound stays 20 even if `has_newer` is false, since such a page says
// nothing of what lies beyond its anchor. An empty page after 20 with nothing newer reaches from
// 20 to the head.
test.each<[string, number[], Partial<MessagePage>, PageAnchor | undefined, number, number]>([
  ['the newest page', [5, 9], { has_older: true }, undefined, 5, HEAD],
  ['an empty chat', [], {}, undefined, START, HEAD],
  ['an older page', [5, 9], { has_older: true, has_newer: true }, { before: 20 }, 5, 20],
  ['an older page whose successors went meanwhile', [5, 9], {}, { before: 20 }, START, 20],
  ['a newer page', [25, 29], { has_older: true, has_newer: true }, { after: 20 }, 20, 29],
  ['an empty newer page', [], { has_older: true }, { after: 20 }, 20, HEAD],
  ['a page in the middle', [5, 9], { has_older: true, has_newer: true }, { around: 'm' }, 5, 9],
])('%s vouches for its stretch', (_, positions, flags, anchor, from, to) => {
  const messages = positions.map((position) => record({ position }));
  expect(stretchOf({ messages, has_older: false, has_newer: false, ...flags }, anchor)).toEqual({ from, to });
});

test('stretches stay apart until a page bridges them', () => {
  const timeline = new Timeline();
  timeline.cover({ from: 90, to: HEAD });
  timeline.cover({ from: 10, to: 20 });
  timeline.cover({ from: 40, to: 50 });
  expect(timeline.stretchAt(30)).toBeUndefined();
  // Bounds are inclusive, so this overlaps 40 to 50 and meets the head stretch at 90; all three
  // become one.
  timeline.cover({ from: 45, to: 90 });
  expect(timeline.stretches).toEqual([
    { from: 10, to: 20 },
    { from: 40, to: HEAD },
  ]);
});

test('messages stand by position, then by arrival, and move when their position changes', () => {
  const timeline = new Timeline();
  for (const item of [placed('c', 99), placed('a', 1), placed('d', 99), placed('b', 5)]) timeline.put(item);
  // An unchanged position replaces in place; taking it out and inserting it again would put `c`
  // behind `d`.
  timeline.put(placed('c', 99));
  expect(idsOf(timeline)).toEqual(['a', 'b', 'c', 'd']);
  timeline.put(placed('d', 3));
  expect(idsOf(timeline)).toEqual(['a', 'd', 'b', 'c']);
});

const forMe = { deleted_for_me: true };

test.each<[Partial<MessageRecord>, Partial<MessageRecord>, Partial<MessageRecord>]>([
  [
    { version: 2, text: 'new' },
    { version: 1, text: 'old' },
    { version: 2, text: 'new' },
  ],
  [
    { version: 2, ...forMe },
    { version: 1, text: 'old' },
    { version: 2, ...forMe },
  ],
  [
    { version: 2, ...forMe },
    { version: 2, text: 'same' },
    { version: 2, ...forMe },
  ],
  [
    { version: 2, ...forMe },
    { version: 3, text: 'new', reply_count: 1 },
    { version: 3, reply_count: 1, ...forMe },
  ],
])('%o and %o merge alike in either order, and a second merge changes nothing', (one, other, expected) => {
  const merged = mergeRecords(record(one), record(other));
  expect(merged).toEqual(record(expected));
  expect(mergeRecords(record(other), record(one))).toEqual(merged);
  // `toBe` asks for the same object, because stored images of a channel compare records by
  // identity.
  for (const again of [one, other]) expect(mergeRecords(merged, record(again))).toBe(merged);
});
