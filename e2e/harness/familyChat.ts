import { randomUUID } from 'node:crypto';
import type { TestPerson, TestServer } from '../../server/testing';

/** The group "Family" of Ann, the admin, with Ben and Cleo. Ben takes part without a screen. */
export async function familyChat(server: TestServer) {
  const [ann, ben, cleo] = [await server.admin('Ann'), await server.admit('Ben'), await server.admit('Cleo')];
  const group = { id: 'family', name: 'Family', member_ids: [ann.id, ben.id, cleo.id], message_limit: 1 };
  const watch = () => server.call(ben, 'watchChannel', group);
  const { cid } = (await watch()).channel;
  return {
    ann,
    ben,
    cleo,
    cid,
    benSays: (text: string) => server.call(ben, 'sendMessage', { cid, id: randomUUID(), content: { text } }),
    /** The last message, as the server has it. */
    newest: async () => (await watch()).page.messages.at(-1),
  };
}

/** An empty group that the first of the people makes. Gives its cid. */
export async function makeGroup(
  { server }: { server: TestServer },
  name: string,
  people: TestPerson[],
  id = name.toLowerCase(),
) {
  const group = { id, name, member_ids: people.map((person) => person.id), message_limit: 0 };
  return (await server.call(people[0]!, 'watchChannel', group)).channel.cid;
}

/** A new group in which its maker has said hello. */
export async function makeChat(vinto: { server: TestServer }, name: string, people: TestPerson[]) {
  const cid = await makeGroup(vinto, name, people, randomUUID());
  await vinto.server.call(people[0]!, 'sendMessage', { cid, id: randomUUID(), content: { text: 'Hello' } });
}
