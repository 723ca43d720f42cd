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

export async function makeChat({ server }: { server: TestServer }, name: string, people: TestPerson[]) {
  const group = { id: randomUUID(), name, member_ids: people.map(({ id }) => id), message_limit: 0 };
  const { cid } = (await server.call(people[0]!, 'watchChannel', group)).channel;
  await server.call(people[0]!, 'sendMessage', { cid, id: randomUUID(), content: { text: 'Hello' } });
}
