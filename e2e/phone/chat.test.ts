import { setTimeout as sleep } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import contentDisposition from 'content-disposition';
import { familyChat } from '../harness/familyChat';
import { signIn, startServer } from './harness/journey';
import { TEXT_BOX } from './harness/Phone';

const PICTURE = pathToFileURL('app/assets/icon.png').href;

/** Ann's phone in the family's chat, after thirty messages that she has read. */
async function openLongChat() {
  const server = await startServer();
  const { ann, ben, cid, benSays } = await familyChat(server);
  for (let number = 1; number <= 30; number++) await benSays(`News ${number}`);
  await server.call(ann, 'markRead', { cid });
  const phone = await signIn(server, ann);
  await phone.openChat('Family');
  await phone.reach('News 30');
  return {
    benSays,
    phone,
    /** The bubble is about as high as a short message that takes its place, so nothing has to scroll. */
    async benTypes(text: string, meanwhile?: () => Promise<unknown>) {
      await server.call(ben, 'sendTyping', { cid, type: 'typing.start' });
      await phone.reach('typing-indicator');
      await meanwhile?.();
      await benSays(text);
      await phone.sees(text);
    },
    async unreadCount() {
      const { reads } = await server.call(ann, 'watchChannel', { id: 'family', message_limit: 0 });
      return reads.find(({ user_id }) => user_id === ann.id)?.unread_messages;
    },
  };
}

/** Ann's phone in the family's chat, where Ben has said something. */
async function openChat() {
  const server = await startServer();
  const family = await familyChat(server);
  await family.benSays('Cake at four');
  const phone = await signIn(server, family.ann);
  await phone.openChat('Family');
  return { ...family, phone, server };
}

test('a group writes with markup and mentions', async () => {
  const { phone, cleo, benSays, newest } = await openChat();
  await benSays(
    '# Menu\n- **plum** cake\n\n> 😀 https://example.org\n\n| who | what |\n|---|---|\n| Ben | `tea` |',
  );
  await phone.sees('plum cake');
  await phone.sees('tea');

  await phone.fill(TEXT_BOX, '@Cl');
  await phone.press('Cleo');
  await phone.sees('@Cleo ');
  await phone.press('Send');
  await expect.poll(async () => JSON.stringify(await newest())).toContain(cleo.id);
  await expect.poll(() => phone.find(TEXT_BOX)?.text).toBe('');

  await phone.press('Family. Details');
  await phone.sees('In this group');
});

test('above a high keyboard the suggestions stay within the conversation', async () => {
  const { phone } = await openChat();
  const endCoordinates = { height: 444, screenX: 0, screenY: 400, width: 390 };
  phone.app.emit('keyboardDidShow', { duration: 0, easing: 'keyboard', endCoordinates });
  await phone.fill(TEXT_BOX, ':sm');
  await phone.sees('Emoji matching "sm"');
  const bottomOf = (name: string) => {
    const { height, y } = phone.find(name)!.rect;
    return y + height;
  };
  await expect.poll(() => bottomOf(TEXT_BOX)).toBeLessThan(400);
  expect(bottomOf('auto-complete-suggestion-list')).toBeLessThan(bottomOf('message-flat-list'));
});

test('a long press lifts a message to copy, to react to and to delete it', async () => {
  const { phone, newest } = await openChat();
  await phone.longPress('Cake at four', 'Copy Message');
  await phone.press('Copy Message');
  await expect.poll(() => phone.device.clipboard).toBe('Cake at four');
  // A press at the same place within a second is taken for the second half of a double tap on the entry.
  await sleep(1000);

  await phone.longPress('Cake at four', 'Copy Message');
  await phone.press('reaction-button-like');
  await phone.seesNo('Copy Message');
  await phone.press('reaction-list-item-like');
  await phone.swipe('1 Reaction', 0, 400);
  await phone.seesNo('1 Reaction');

  await phone.say('Wrong chat');
  await expect.poll(newest).toMatchObject({ text: 'Wrong chat' });
  await phone.longPress('Wrong chat', 'Delete Message');
  phone.back();
  await phone.seesNo('Delete Message');
  await phone.longPress('Wrong chat', 'Delete Message');
  await phone.press('Delete Message');
  await phone.answer('Delete');
  await phone.seesNo('Wrong chat');
});

test('a message is swiped for a reply, and a chat for its actions', async () => {
  const { phone, newest } = await openChat();
  await phone.swipe('Cake at four', 120);
  await phone.sees('Reply to Ben');
  await phone.say('I bring tea');
  await expect.poll(newest).toMatchObject({ text: 'I bring tea', quoted_message: { text: 'Cake at four' } });

  phone.back();
  await phone.isHome();
  await phone.swipe('Family', -160);
  await phone.reach(/^Mute/);
});

test('a chat opens at the first unread message, however far back', async () => {
  const { phone, benSays } = await openChat();
  phone.back();
  await phone.isHome();
  for (let number = 1; number <= 120; number++) await benSays(`News ${number}`);
  await phone.sees(/News 120/);
  await phone.openChat('Family');
  await phone.reach('News 1');
});

test('news that reach below the screen are read once their end has been seen, not when they pass by at first', async () => {
  const { benSays, phone, unreadCount } = await openLongChat();
  phone.back();
  await phone.isHome();
  for (let number = 1; number <= 12; number++) await benSays(`Late ${number}`);
  await phone.openChat('Family');
  await phone.reach('Late 1');
  await sleep(1000);
  expect(await unreadCount()).toBe(12);
  phone.app.screen.scroll(phone.find('message-flat-list')!, 0);
  await expect.poll(unreadCount).toBe(0);
});

test.each([
  ['one new message', []],
  ['a few below a long one', ['Plums, '.repeat(150), 'Dinner', 'at']],
])('whoever reads %s and goes at once has read it', async (_, before) => {
  const { benSays, phone, unreadCount } = await openLongChat();
  const [long, ...first] = before;
  if (long) {
    await benSays(long);
    await expect.poll(unreadCount).toBe(0);
  }
  phone.back();
  await phone.isHome();
  for (const text of [...first, 'six']) await benSays(text);
  await phone.openChat('Family');
  await phone.reach('six');
  phone.back();
  await phone.isHome();
  await expect.poll(unreadCount).toBe(0);
});

test('a long chat is read as it goes on, and a reader further up keeps their place until they write', async () => {
  const { benSays, benTypes, phone, unreadCount } = await openLongChat();
  await benTypes('Dinner is ready');
  await phone.reach('Dinner is ready');
  await expect.poll(unreadCount).toBe(0);

  phone.app.screen.scroll(phone.find('message-flat-list')!, 600);
  const { y } = await phone.reach('News 15');
  await benSays('It gets cold');
  await phone.sees('It gets cold');
  expect((await phone.reach('News 15')).y).toBe(y);
  await phone.say('On my way');
  await phone.reach('On my way');
  await benSays('At last');
  await phone.reach('At last');
});

test('a chat goes on being read after somebody typed while a message was lifted', async () => {
  const { benSays, benTypes, phone, unreadCount } = await openLongChat();
  // The list holds its rows by a row that it notes when one comes, so the first time is not enough.
  for (const text of ['Dinner', 'is ready']) {
    await benTypes(text, () => phone.longPress('News 28', 'Copy Message'));
    phone.back();
    await phone.seesNo('Copy Message');
    await phone.reach(text);
    await expect.poll(unreadCount).toBe(0);
  }
  await benSays('It gets cold');
  await phone.reach('It gets cold');
  await expect.poll(unreadCount).toBe(0);
});

test.each([
  { way: 'Photo or video', name: 'Oma Käthe.png', preview: 'image-attachment-upload-preview' },
  { way: 'File', name: '100%25 "Käthe".pdf', preview: 'file-attachment-upload-preview' },
])('$name arrives under its own name', async ({ way, name, preview }) => {
  const { phone, server, newest } = await openChat();
  phone.device.picks.push(
    way === 'File'
      ? { uri: PICTURE, name, mimeType: 'application/pdf', size: 1000 }
      : { uri: PICTURE, fileName: name, mimeType: 'image/png', width: 800, height: 600 },
  );
  await phone.press('Add a photo, video or file');
  await phone.press(way);
  await phone.sees(preview);
  await phone.press('Send');
  await phone.seesNo(preview);

  const { image_url, asset_url } = await phone.until(
    async () => (await newest())?.attachments?.[0],
    'the file',
  );
  const { headers } = await fetch(server.url + (image_url ?? asset_url));
  expect(contentDisposition.parse(headers.get('content-disposition')!).parameters.filename).toBe(name);
});

test.each([
  { way: 'Photo or video', title: /^1\.png$/, mimeType: 'image/png' },
  { way: 'Take a photo', title: /^image_.*\.png$/, mimeType: 'image/png' },
  { way: 'Record a video', title: /^video_recording_/, mimeType: 'video/mp4', duration: 4000 },
])('of what the phone tells after "$way", nothing private is sent', async ({ way, title, ...told }) => {
  const { phone, newest } = await openChat();
  const secrets = { assetId: 'secret', exif: { GPSAreaInformation: 'secret' } };
  phone.device.picks.push({ ...secrets, ...told, uri: PICTURE, fileName: '1.png', width: 800, height: 600 });
  await phone.press('Add a photo, video or file');
  await phone.press(way);
  await phone.sees(/-attachment-upload-preview$/);
  await phone.press('Send');

  const sent = await phone.until(async () => (await newest())?.attachments?.[0], 'the file');
  expect(sent.title).toMatch(title);
  expect(JSON.stringify(sent)).not.toMatch(/secret|file:/);
});

test('a build without the optional modules starts, writes, and offers nothing that needs them', async () => {
  const { phone, newest } = await openChat();
  phone.device.missingModules.push(
    'ExpoAudio',
    'ExpoClipboard',
    'ExpoDocumentPicker',
    'ExpoHaptics',
    'ExpoImageManipulator',
    'ExponentImagePicker',
    'ExpoSharing',
    'ExpoVideoThumbnails',
  );
  phone.restart();
  await phone.openChat('Family');
  await phone.sees('Send');
  await phone.seesNo('Add a photo, video or file');
  await phone.fill(TEXT_BOX, 'Still here');
  await phone.press('Send');
  await phone.until(async () => (await newest())?.text === 'Still here', 'the message');
});
