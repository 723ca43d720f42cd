/*
 * Builds a history by playing it through a running server whose clock is set back. People are
 * admitted first, then chats opened and photos uploaded, because the messages draw on all three.
 * The conversations follow one after another while the clock moves towards now, and at the end the
 * people read. The choices of content and people come from one seeded source that is passed along,
 * so the order of the draws decides what is made.
 */
import {
  type AttachmentRecord,
  type MessageContent,
  msToNs,
  nowNs,
  UPLOAD_PATH,
  type UploadedFile,
} from '../../clients/protocol';
import { startTestServer, type TestPerson, type TestServer } from '../../server/testing';
import { type SeededRandom, seededRandom } from '../../testing/seededRandom';
import { groupName, personName, REACTIONS, someLine, somePhoto } from './content';

export interface SeedOptions {
  dataFolder: string;
  people: number;
  chats: number;
  messages: number;
}

interface Chat {
  cid: string;
  members: TestPerson[];
  lastId?: string;
}

// Within the 30 days after which an unread message goes.
const HISTORY_MS = 21 * 24 * 3600 * 1000;
const PHOTOS = 8;
const MAX_SITTINGS = 400;

async function admitPeople(server: TestServer, count: number) {
  const people = [await server.admin(personName(0))];
  while (people.length < count) people.push(await server.admit(personName(people.length)));
  return people;
}

/** The admin is in every chat: first the whole family, then direct chats and smaller groups in turn. */
async function openChats(server: TestServer, people: TestPerson[], count: number, random: SeededRandom) {
  const admin = await server.admin();
  const others = people.slice(1);
  const withoutChat = [...others];
  const chats: Chat[] = [];
  for (let groups = 0; chats.length < count; ) {
    // Odd places go to direct chats, one for each of the others. Once everyone has had theirs,
    // `partner` stays undefined and the odd places become groups too.
    const partner = chats.length % 2 === 1 ? withoutChat.shift() : undefined;
    // Group 0 takes everyone. Later ones surely invite one person in turn, so that the admin is
    // not alone there, and the rest by chance: with two others, group 1 surely has the second and
    // group 2 the first.
    const invited = partner
      ? [partner]
      : others.filter((_, at) => groups === 0 || at === groups % others.length || random.chance(0.3));
    const members = [admin, ...invited];
    const group = partner ? {} : { id: `group-${groups}`, name: groupName(groups++) };
    const member_ids = members.map(({ id }) => id);
    // Nobody may start hundreds of chats alone.
    const { channel } = await server.call(random.pick(members), 'watchChannel', {
      ...group,
      member_ids,
      message_limit: 1,
    });
    chats.push({ cid: channel.cid, members });
  }
  return chats;
}

async function uploadPhoto(server: TestServer, random: SeededRandom): Promise<AttachmentRecord> {
  const body = new FormData();
  body.append('file', new Blob([new Uint8Array(await somePhoto(random))]), 'photo.jpg');
  const headers = { authorization: `Bearer ${(await server.admin()).chatToken}` };
  const answer = await fetch(server.url + UPLOAD_PATH, { method: 'POST', headers, body });
  const { file, width, height } = (await answer.json()) as UploadedFile;
  return { type: 'image', image_url: file, original_width: width, original_height: height };
}

function someContent(chat: Chat, photos: AttachmentRecord[], random: SeededRandom): MessageContent {
  if (random.chance(0.04))
    return { attachments: Array.from({ length: random.pick([1, 1, 2, 4]) }, () => random.pick(photos)) };
  // `lastId` changes only after a conversation is out, so a quote points to an earlier one, and
  // the first conversation has nothing to quote.
  return { text: someLine(random), quoted_message_id: random.chance(0.05) ? chat.lastId : undefined };
}

/** One conversation. Its messages are sent together, so that they share a commit. */
async function talk(
  server: TestServer,
  chat: Chat,
  ids: string[],
  photos: AttachmentRecord[],
  random: SeededRandom,
) {
  const { cid, members } = chat;
  await Promise.all(members.map((member) => server.refresh(member)));
  let author = random.pick(members);
  await Promise.all(
    ids.map((id) => {
      // The draw may hit the same person again: in a chat of two the author stays with 0.4 + 0.6 /
      // 2 = 0.7, which gives runs of messages by one person.
      if (random.chance(0.6)) author = random.pick(members);
      return server.call(author, 'sendMessage', { cid, id, content: someContent(chat, photos, random) });
    }),
  );
  const react = (message_id: string) =>
    server.call(random.pick(members), 'addReaction', {
      message_id,
      type: random.pick(REACTIONS),
      enforce_unique: true,
    });
  await Promise.all(ids.filter(() => random.chance(0.08)).map(react));
  chat.lastId = ids.at(-1);
}

/** Everyone has read everything, but for the end of every fourth chat. */
async function read(server: TestServer, chats: Chat[]) {
  for (const [at, { cid, members }] of chats.entries()) {
    for (const member of members) {
      const { messages } = await server.call(member, 'queryMessages', { cid, limit: 4 });
      // Marks the last of up to four messages, but in chats 1, 5, 9 and so on the first of them,
      // which leaves up to three unread. An empty chat has none to mark.
      const message_id = messages.at(at % 4 === 1 ? 0 : -1)?.id;
      if (message_id) await server.call(member, 'markRead', { cid, message_id });
    }
  }
}

/**
 * Fills a data folder through the server's own operations, on a clock that begins three weeks ago. Half of the
 * conversations take place in the first chat. Gives the people, each with a session.
 */
export async function seedFamily({
  dataFolder,
  people: peopleCount,
  chats: chatCount,
  messages,
}: SeedOptions) {
  const random = seededRandom(1);
  let agoMs = HISTORY_MS;
  // Reads `agoMs` anew at each call, so lowering that moves the server's time on. The clock's
  // `every` starts no timer, so nothing periodic runs through it during the seeding.
  const now = () => nowNs() - msToNs(agoMs);
  const clock = { now, uptime: now, every: () => () => {} };
  const server = await startTestServer({ dataFolder, clock, setupKey: crypto.randomUUID() });
  try {
    const people = await admitPeople(server, peopleCount);
    const chats = await openChats(server, people, chatCount, random);
    const photos: AttachmentRecord[] = [];
    while (photos.length < PHOTOS) photos.push(await uploadPhoto(server, random));

    // 20000 messages in 30 chats make min(4000, max(400, 60)) = 400 conversations of 50; 203 in 7
    // chats make 41 of four or five. Each gets at least one message, and with 0 messages the loop
    // does not run.
    const sittings = Math.min(Math.ceil(messages / 5), Math.max(MAX_SITTINGS, 2 * chatCount));
    const sentBefore = (sitting: number) => Math.floor((sitting * messages) / sittings);
    for (let sitting = 0; sitting < sittings; sitting++) {
      agoMs = HISTORY_MS * (1 - (sitting + 1) / sittings);
      const first = sentBefore(sitting);
      const ids = Array.from({ length: sentBefore(sitting + 1) - first }, (_, at) => `seed-${first + at}`);
      // Conversations 0 to 4 go to the chats 0, 0, 1, 0, 2.
      const chat = chats[sitting % 2 === 1 ? 0 : (sitting / 2) % chats.length];
      if (chat) await talk(server, chat, ids, photos, random);
    }

    // With no messages the loop has not moved the clock, which would still stand three weeks back.
    agoMs = 0;
    await Promise.all(people.map((person) => server.refresh(person)));
    await read(server, chats);
    const context = server.server?.context;
    // The first real start is to see no new setup key, which signs the admin out.
    await context?.db.write(() => context.db.run('DELETE FROM setup_key'));
    return people;
  } finally {
    await server.close();
  }
}
