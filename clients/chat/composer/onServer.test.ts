/*
 * Composes messages against a running test server and checks what becomes of them there, with the
 * other person or on a second phone. One server and two people serve the whole run, so each test
 * works in a channel with an id of its own. The usual path is to open a chat, type or attach
 * through its composer, send, and read the newest message. What has to travel through the server
 * to another client is polled for, since it may come after the sender's own promise has settled.
 */
import sharp from 'sharp';
import { WebSocket } from 'ws';
import { startTestServer, type TestPerson, type TestServer } from '../../../server/testing';
import type { ChatChannel } from '../channels/ChatChannel';
import { DravelChat } from '../DravelChat';
import type { PickedFile } from '../records';
import { toLocalAttachment } from '../uploads/localAttachment';
import { MessageComposer } from './MessageComposer';
import { chooseFirst, type } from './testing/writing';

let server: TestServer;
let ann: TestPerson;
let ben: TestPerson;

beforeAll(async () => {
  server = await startTestServer();
  ann = await server.admin('Ann');
  ben = await server.admit("Ben (Jr.) O'Hara");
});
afterAll(() => server.close());

async function openChat(person: TestPerson, id: string) {
  const client = new DravelChat(await server.serviceKey(), { client: { baseURL: server.url, WebSocket } });
  // Registered before connecting, so that a client whose connecting fails is disconnected as well.
  onTestFinished(() => client.disconnectUser());
  await client.connectUser(person, person.chatToken);
  const channel = client.channel('messaging', id, { members: [{ user_id: ann.id }, { user_id: ben.id }] });
  await channel.watch();
  const composer = channel.messageComposer;
  composer.registerSubscriptions();
  // Hands the promise of the upload to the test, which can await it or leave it pending while it
  // does something to the server.
  const attach = (file: PickedFile) => composer.attachmentManager.uploadFile(toLocalAttachment(file));
  return { client, channel, composer, attach };
}

const newestOf = (channel: ChatChannel) => channel.messagePaginator.latestMessage;

/**
 * Encodes a real picture. Callers pass no width or height beside it, so the sizes a test expects,
 * such as 300 by 200, have to come out of the picture itself.
 */
async function jpeg(width: number, height: number) {
  const blank = sharp({ create: { width, height, channels: 3, background: 'teal' } });
  return `data:image/jpeg;base64,${(await blank.jpeg().toBuffer()).toString('base64')}`;
}

test('a photo, a video and a file reach the other person with their sizes, and survive an edit', async () => {
  const { client, channel, composer, attach } = await openChat(ann, 'files');
  const reader = await openChat(ben, 'files');
  // The uploads run side by side, yet the expected list is compared by position: photo, video,
  // file, whichever ends first. The text is given with size 0, but "hello" has five bytes and the
  // reader must see a `file_size` of 5.
  await Promise.all([
    attach({ uri: await jpeg(300, 200), name: 'photo.jpg', type: 'image/jpeg', size: 0 }),
    attach({ uri: 'data:,film', name: 'a.mp4', type: 'video/mp4', size: 4, thumb_url: await jpeg(90, 160) }),
    attach({ uri: 'data:,hello', name: 'Grüße #1.txt', type: 'text/plain', size: 0 }),
  ]);
  // The query "ben (j" holds a blank and a bracket. With the caret at 7 its trigger starts at 7 -
  // 6 - 1 = 0, and the folded name "ben (jr.) o'hara" begins with that query.
  type(composer, '@ben (j');
  await chooseFirst(composer);
  await composer.send();

  const remote = expect.stringContaining(`${server.url}/files/`);
  const attachments = [
    { type: 'image', image_url: remote, original_width: 300, original_height: 200 },
    { type: 'video', asset_url: remote, thumb_url: remote, original_width: 90, original_height: 160 },
    { type: 'file', asset_url: remote, title: 'Grüße #1.txt', custom: { file_size: 5 } },
  ];
  const mentioned_users = [{ id: ben.id }];
  await expect.poll(() => newestOf(reader.channel)).toMatchObject({ attachments, mentioned_users });

  const message = newestOf(channel)!;
  const editor = new MessageComposer({ client, composition: message, compositionContext: message });
  // The old text stays whole at the front, with the name in it, so the mention has to outlast the
  // edit. The attachments are not handed over again and must come from the message.
  const text = `${message.text}, for you`;
  type(editor, text);
  await editor.send();
  await expect.poll(() => newestOf(reader.channel)).toMatchObject({ text, attachments, mentioned_users });
  const download = await fetch(newestOf(reader.channel)!.attachments![2]!.asset_url!);
  expect(await download.text()).toBe('hello');
});

test('a draft with a photo moves to a second phone, and leaves the first when it is sent there', async () => {
  const first = await openChat(ann, 'drafts');
  await first.attach({ uri: await jpeg(30, 20), name: 'photo.jpg', type: 'image/jpeg', size: 0 });
  type(first.composer, 'Half a thought');
  await first.client.closeConnection();
  // The second phone may open its chat no sooner than this, or it could load the channel before
  // there is a draft to find.
  await expect.poll(() => first.composer.draftId).toBeDefined();

  const second = await openChat(await server.secondPhone(ann), 'drafts');
  expect(second.composer.textComposer.text).toBe('Half a thought');
  await second.composer.send();
  await expect.poll(() => second.composer.draftId).toBeUndefined();
  await first.client.openConnection();
  await expect.poll(() => first.composer.compositionIsEmpty).toBe(true);
  // This check does not wait: once the first composer is empty, the sent message must already be
  // in the list.
  expect(newestOf(first.channel)).toMatchObject({ text: 'Half a thought', attachments: [{ type: 'image' }] });
});

test('a command mutes the chosen person', async () => {
  const { client, channel, composer } = await openChat(ann, 'commands');
  for (const typed of ['/mu', '@ben']) {
    type(composer, typed);
    await chooseFirst(composer);
  }
  await composer.send();
  expect(newestOf(channel)?.type).toBe('ephemeral');
  expect(client.mutedUsersStore.getLatestValue().mutedUsers).toMatchObject([{ target: { id: ben.id } }]);
});

test('an upload that meets no server goes up once the server is back', async () => {
  const { client, composer, attach } = await openChat(ann, 'outage');
  await server.stop();
  // Not awaited here, because the upload cannot end before the server is started again below.
  const attached = attach({ uri: 'data:,hello', name: 'a.txt', type: 'text/plain', size: 5 });
  await expect.poll(() => composer.hasSendableData).toBe(true);
  await server.start();
  await attached;
  expect(composer.attachmentManager.successfulUploadsCount).toBe(1);
  expect(client.notifications.notifications).toEqual([]);
});

test('the picture of a link card has a whole address, which a phone needs to load it', async () => {
  const { client, composer } = await openChat(ann, 'links');
  const url = 'https://recipes.example';
  // Mocked after the chat is open, since connecting and watching need real answers. The path in
  // the answer has no host, and the expected one begins with the address of the server.
  vi.spyOn(client.api, 'request').mockResolvedValue({ og_scrape_url: url, image_url: '/files/a/b.webp' });
  composer.linkPreviewsManager.follow(url);
  await expect
    .poll(() => composer.linkPreviewsManager.attachmentsFor(url))
    .toMatchObject([{ image_url: `${server.url}/files/a/b.webp` }]);
});

test('a message sent while a proxy stands in for the server arrives, and leaves no draft', async () => {
  const { client, channel, composer } = await openChat(ann, 'proxy');
  // Asks the server directly rather than through the client, so the interceptor below does not
  // touch these calls.
  const stored = () => server.call(ann, 'watchChannel', { id: 'proxy', message_limit: 1 });
  const draft = async () => (await stored()).draft?.message?.text;
  type(composer, 'Hello');
  await expect.poll(draft, { timeout: 10_000 }).toBe('Hello');

  const statuses = new Map([
    ['/api/chat/sendMessage', 502],
    ['/api/chat/saveDraft', 504],
  ]);
  client.http.addRequestInterceptor((config) => {
    const status = statuses.get(config.url ?? '');
    statuses.delete(config.url ?? '');
    const answer = { status: status ?? 0, statusText: '', data: '', headers: {}, request: undefined, config };
    return status ? { ...config, adapter: async () => answer } : config;
  });
  await composer.send();
  expect(newestOf(channel)).toMatchObject({ text: 'Hello', status: 'received' });
  await expect.poll(draft, { timeout: 10_000 }).toBeUndefined();
  // An empty map proves that both failures were met; otherwise the test could pass without them.
  expect(statuses.size).toBe(0);
});

test('a mention outlasts a new name, and an edit after it', async () => {
  const { client, channel, composer } = await openChat(ben, 'names');
  type(composer, '@an');
  await chooseFirst(composer);
  await composer.send();
  await server.api('setup', '', { key: server.setupKey, name: 'Grandma' });

  const mentioned_users = [{ id: ann.id, name: 'Grandma', former_names: ['Ann'] }];
  await expect.poll(() => newestOf(channel)).toMatchObject({ text: '@Ann', mentioned_users });
  const message = newestOf(channel)!;
  const editor = new MessageComposer({ client, composition: message, compositionContext: message });
  type(editor, '@Ann, dinner?');
  await editor.send();
  expect(newestOf(channel)).toMatchObject({ text: '@Ann, dinner?', mentioned_users });
});
