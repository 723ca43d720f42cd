import { randomUUID } from 'node:crypto';
import { onTestFinished } from 'vitest';
import type { MessageContent, NewPoll } from '../../clients/protocol';
import { TestClock } from './TestClock';
import { startTestServer, type TestPerson, type TestServerOptions } from './TestServer';

/** A poll that allows everything. */
export const OPEN_POLL: NewPoll = {
  name: 'Where to?',
  options: ['Sea', 'Hills', 'Home'],
  enforce_unique_vote: false,
  max_votes_allowed: 0,
  voting_visibility: 'public',
  allow_answers: true,
  allow_user_suggested_options: true,
};

/** Ann, Ben and Cleo in a group that Ann began, on a server that ends with the running test. */
export async function startFamily(options: TestServerOptions = {}) {
  const clock = new TestClock();
  const server = await startTestServer({ clock, ...options });
  onTestFinished(() => server.close());
  const ann = await server.admin('Ann');
  const ben = await server.admit('Ben');
  const cleo = await server.admit('Cleo');

  async function startChat(people: TestPerson[], id?: string) {
    const member_ids = people.map((person) => person.id);
    return (await server.call(people[0]!, 'watchChannel', { id, member_ids, message_limit: 0 })).channel.cid;
  }
  const cid = await startChat([ann, ben, cleo], 'family');

  async function say(person: TestPerson, said: string | MessageContent, where = cid) {
    const content = typeof said === 'string' ? { text: said } : said;
    return (await server.call(person, 'sendMessage', { cid: where, id: randomUUID(), content })).message;
  }
  async function ask(person: TestPerson, rules?: Partial<NewPoll>, where = cid) {
    const id = randomUUID();
    await server.call(person, 'createPoll', { cid: where, id, poll: { ...OPEN_POLL, ...rules } });
    return (await say(person, { poll_id: id }, where)).poll!;
  }
  const watch = (person: TestPerson, where = cid) =>
    server.call(person, 'watchChannel', { id: where.replace('messaging:', ''), message_limit: 300 });
  const texts = async (person: TestPerson, where = cid) =>
    (await watch(person, where)).page.messages.map((message) => message.text);
  const unread = async (person: TestPerson) =>
    (await watch(person)).reads.find((read) => read.user_id === person.id)?.unread_messages;
  async function pass(hours: number) {
    await clock.advance(hours * 3_600_000);
    for (const person of [ann, ben, cleo]) await server.refresh(person).catch(() => 'removed');
  }
  return { server, clock, ann, ben, cleo, cid, startChat, say, ask, watch, texts, unread, pass };
}

export type Family = Awaited<ReturnType<typeof startFamily>>;
