import { type MessageRecord, msToNs, nowNs } from '../../protocol';
import { makeAttachment } from './builders';
import type { FakeWorld } from './FakeWorld';
import { ME } from './people';

export const minutesAgo = (minutes: number) => nowNs() - msToNs(minutes * 60_000);

const HOUR = 60;
const DAY = 24 * HOUR;

const SMALL_TALK = [
  'Good morning!',
  'Does anyone need anything from the shop? I am going in about half an hour.',
  'Yes please',
  'The train is late again, so start without me and keep a plate warm. I will call when I am at the station.',
  'Lovely',
];

/**
 * Adds that many messages, "1: Good morning!" and so on, five minutes apart and up to now, in runs of three from
 * each member. Anna has read them.
 */
export function fillHistory(world: FakeWorld, cid: string, count: number): MessageRecord[] {
  const { members } = world.chat(cid).channel;
  const history = Array.from({ length: count }, (_, index) =>
    world.say(cid, members[Math.floor(index / 3) % members.length]!.user_id, {
      text: `${index + 1}: ${SMALL_TALK[index % SMALL_TALK.length]}`,
      created_at: minutesAgo((count - index) * 5),
    }),
  );
  world.read(cid, ME.id);
  return history;
}

function addFamilyGroup(world: FakeWorld): void {
  const others = ['ben', 'rose', 'otto', 'zoe', 'max'];
  const cid = world.addChat({ id: 'family', name: 'Family', with: others, created_at: minutesAgo(20 * DAY) });
  const say = (minutes: number, userId: string, patch: Partial<MessageRecord>) =>
    world.say(cid, userId, { ...patch, created_at: minutesAgo(minutes) }).id;

  const question = say(DAY + 90, 'rose', { text: 'Who is coming for lunch on Sunday?' });
  say(DAY + 80, 'anna', { text: 'We are, all three of us', quoted_message_id: question });
  say(DAY + 79, 'anna', { text: 'Shall I bring dessert?' });
  say(DAY + 60, 'otto', { text: 'https://recipes.example/apple-pie', attachments: [makeAttachment.link()] });
  const photo = say(50, 'zoe', { text: 'The view this morning', attachments: [makeAttachment.image()] });
  world.react(photo, 'rose', 'love');
  world.react(photo, 'anna', 'love');
  say(40, 'anna', { attachments: [makeAttachment.file()] });
  for (const userId of ['anna', 'rose']) world.read(cid, userId);
  say(6, 'ben', { text: '@Anna Berg can you pick up Max?', mentioned_user_ids: ['anna'] });
  say(5, 'max', { text: 'I finish at four' });
}

function addSmallChats(world: FakeWorld): void {
  const created_at = minutesAgo(20 * DAY);
  const ben = world.addChat({ with: ['ben'], created_at });
  world.say(ben, 'ben', { text: 'Are we out of milk?', created_at: minutesAgo(2 * HOUR) });
  world.say(ben, 'anna', { text: 'I bought some yesterday', created_at: minutesAgo(HOUR) });
  for (const userId of ['anna', 'ben']) world.read(ben, userId);

  const rose = world.addChat({ with: ['rose'], created_by_id: 'rose', created_at });
  world.say(rose, 'rose', { text: 'Call me when you have a minute, dear', created_at: minutesAgo(DAY) });

  const trip = world.addChat({
    id: 'trip',
    name: 'Summer trip',
    with: ['ben', 'zoe'],
    created_by_id: 'zoe',
    created_at,
  });
  world.say(trip, 'zoe', { text: 'The cabin is booked!', created_at: minutesAgo(4 * DAY) });
  world.read(trip, ME.id);
}

/** Newest first: "Family" with two unread messages, Ben, Grandma Rose with one, and "Summer trip". */
export function addFamilyChats(world: FakeWorld): void {
  for (const id of [ME.id, 'ben']) world.setUser({ id, online: true });
  addFamilyGroup(world);
  addSmallChats(world);
}
