// Renews the README's pictures from the real app.
import { randomUUID } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import sharp from 'sharp';
import { albumOf } from '../e2e/harness/album';
import { READY_TO_CALL, WITH_RELAY } from '../e2e/harness/callProbes';
import type { Person } from '../e2e/harness/Person';
import { withVinto } from '../e2e/harness/Vinto';
import type { TestPerson, TestServer } from '../server/testing';

const FOLDER = 'docs';
/** For pictures to load, and for the first unread message to lose its highlight. */
const SETTLING_MS = 4000;

const LAKE = `<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="1500" viewBox="0 0 40 30">
  <path d="M0 0h40v30H0z" fill="#fcd9b0"/><circle cx="29" cy="9" r="4" fill="#f59e5b"/>
  <path d="M0 20 9 8l7 8 5-4 9 8z" fill="#7d8fa8"/><path d="M20 20l11-6 9 6z" fill="#5f7391"/>
  <path d="M0 20h40v10H0z" fill="#4f9bb5"/></svg>`;

async function shoot({ page }: Person, name: string) {
  await page.mouse.move(0, 0);
  await sleep(SETTLING_MS);
  await sharp(await page.screenshot())
    .webp({ quality: 90 })
    .toFile(`${FOLDER}/${name}.webp`);
}

async function writeChats(server: TestServer) {
  const ann = await server.admin('Ann');
  const [ben, cleo, grandma] = [
    await server.admit('Ben'),
    await server.admit('Cleo'),
    await server.admit('Grandma'),
  ];
  const group = async (name: string, ...others: TestPerson[]) => {
    const member_ids = [ann, ...others].map(({ id }) => id);
    const { channel } = await server.call(ann, 'watchChannel', {
      id: randomUUID(),
      name,
      member_ids,
      message_limit: 0,
    });
    const say = (person: TestPerson, text: string) =>
      server.call(person, 'sendMessage', { cid: channel.cid, id: randomUUID(), content: { text } });
    return { cid: channel.cid, say };
  };
  await (await group('The garden', cleo, grandma)).say(grandma, 'The first tomatoes are red');
  await (await group("Grandma's birthday", ben, cleo)).say(cleo, 'I will bake the cake');
  const { cid, say } = await group('Family', ben, cleo, grandma);
  await say(ann, 'Have you arrived?');
  const album = albumOf(server, ben, cid);
  await album.send(await album.photo(await sharp(Buffer.from(LAKE)).jpeg().toBuffer()));
  await say(ben, 'Just now. This is the view from our room');
  await say(grandma, 'How lovely! Call me tonight');
  // Whoever answers has read the chat.
  await server.call(ann, 'markRead', { cid });
  await say(ann, 'We all will, at seven');
  return { ann, grandma };
}

// The server in this process has shut out drawings, which it takes from nobody.
sharp.unblock({ operation: ['VipsForeignLoadSvg'] });
mkdirSync(FOLDER, { recursive: true });
withVinto(async (vinto) => {
  const people = await writeChats(vinto.server);
  const ann = await vinto.signIn(people.ann, READY_TO_CALL);
  const grandma = await vinto.signIn(people.grandma, { ...READY_TO_CALL, dark: true });
  await shoot(ann, 'chats');
  await ann.openChat('Family');
  await shoot(ann, 'chat');
  await grandma.openChat('Family');
  await shoot(grandma, 'chat-dark');
  await grandma.press('Voice call');
  await ann.sees(ann.page.getByLabel('Accept call'));
  await shoot(ann, 'ringing');
}, WITH_RELAY).catch((error) => {
  console.error(error);
  process.exit(1);
});
