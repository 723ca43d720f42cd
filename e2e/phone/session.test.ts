import { copyFileSync, existsSync, readdirSync, writeFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { familyChat } from '../harness/familyChat';
import { signIn, startPhone, startServer } from './harness/journey';
import { TEXT_BOX } from './harness/Phone';

const PHOTO = 'app/assets/icon.png';
const PREVIEW = 'image-attachment-upload-preview';

test('someone asks to join, is let in, and is still signed in after a restart', async () => {
  const server = await startServer();
  const ann = await signIn(server, await server.admin('Ann'));
  const rose = await startPhone(server, 'Rose');
  await rose.fill('Your name', 'Rose');
  await rose.press('Ask to join');
  await rose.sees('Waiting to be admitted');

  await ann.press(/^People/);
  await ann.press('Accept');
  await ann.seesNo('Accept');
  rose.restart();
  await rose.isHome();

  await rose.press('New chat');
  await rose.press('Ann');
  await rose.press('Start chat');
  await rose.say('Here I am');
  ann.back();
  await ann.sees(/Here I am/);
});

test('whoever can never read their session again signs in anew and finds what waited, unless the key is back before', async () => {
  const server = await startServer();
  const { ann, ben, newest } = await familyChat(server);
  const phone = await signIn(server, ben);
  await phone.openChat('Family');
  phone.setNetwork('none');
  await phone.say('We are in the tunnel');
  phone.device.hasDamagedKey = true;
  phone.restart();
  await phone.press('Sign in again');
  await phone.sees(/^Ask the admin for a code/);
  phone.device.hasDamagedKey = false;
  phone.app.goToBackground();
  phone.app.comeToFront();
  await phone.sees('Settings');

  phone.device.hasDamagedKey = true;
  phone.restart();
  phone.setNetwork('internet');
  await phone.press('Sign in again');
  await phone.press('I have a code for my account');
  const { code } = await server.api('code', ann.session, { id: ben.id });
  await phone.fill('Code', code);
  await phone.press('Sign in');
  await phone.isHome();
  await phone.until(async () => (await newest())?.text === 'We are in the tunnel', 'what waited');
  phone.restart();
  await phone.isHome();

  phone.device.hasDamagedKey = false;
  phone.restart();
  await phone.press('Settings');
  await phone.press('Sign out');
  await phone.answer('Sign out');
  await phone.sees('Ask to join');
  phone.restart();
  await phone.sees('Ask to join');
});

test('what is said while the app is in the background is there when it returns, and read only then', async () => {
  const server = await startServer();
  const { ann, benSays } = await familyChat(server);
  const phone = await signIn(server, ann);
  await phone.openChat('Family');
  const unreadByAnn = async () => {
    const { reads } = await server.call(ann, 'watchChannel', { id: 'family', message_limit: 0 });
    return reads.find(({ user_id }) => user_id === ann.id)?.unread_messages;
  };

  phone.app.goToBackground();
  await benSays('Where are you?');
  expect(await unreadByAnn()).toBe(1);
  phone.app.comeToFront();
  await phone.reach('Where are you?');
  await expect.poll(unreadByAnn).toBe(0);
  // One is not enough: the toolkit's list goes wrong only from the third row on.
  for (const text of ['Hello?', 'Are you there?', 'Call me']) {
    await benSays(text);
    await phone.reach(text);
    await expect.poll(unreadByAnn).toBe(0);
  }

  phone.back();
  await phone.isHome();
  phone.back();
  await expect.poll(() => phone.app.state).toBe('background');
});

test('Wi-Fi without internet is network enough for a server at home', async () => {
  const server = await startServer();
  const { ann, benSays } = await familyChat(server);
  const phone = await signIn(server, ann);
  await phone.openChat('Family');

  phone.setNetwork('none');
  await phone.sees('Waiting for network...');
  await benSays('The internet is down');
  phone.setNetwork('home only');
  await phone.sees('The internet is down');
  await phone.seesNo('Waiting for network...');
});

test('what was sent or half typed without a network outlasts an app that the system ends, but no sign-out', async () => {
  const server = await startServer();
  const { ann, ben, cid, newest } = await familyChat(server);
  const phone = await signIn(server, ann);
  const keptIn = (place: string) => readdirSync(new URL(place, phone.device.documents));
  const kept = () => keptIn('outgoing');
  const photo = { fileName: 'a.png', mimeType: 'image/png', width: 800, height: 600 };
  async function choosePhoto() {
    phone.device.picks.push({ ...photo, uri: pathToFileURL(PHOTO).href });
    await phone.press('Add a photo, video or file');
    await phone.press('Photo or video');
    await phone.sees(PREVIEW);
  }
  await phone.openChat('Family');

  phone.setNetwork('none');
  await phone.say('We are in the tunnel');
  await choosePhoto();
  await phone.say('This is what it looks like');
  await expect.poll(kept).toHaveLength(2);
  await phone.fill(TEXT_BOX, 'And now');
  await expect.poll(kept).toHaveLength(3);
  await choosePhoto();
  await expect.poll(() => keptIn('recordings/2')).toContain('entry.json');
  const left = kept();
  // As where the system ends the app while it writes.
  writeFileSync(new URL(`outgoing/${left[0]}/entry.json`, phone.device.documents), '{"owner":"');
  phone.restart();
  phone.setNetwork('internet');
  await phone.sees('And now');

  await phone.until(async () => (await newest())?.attachments?.[0]?.image_url, 'the photo');
  const { messages } = await server.call(ben, 'queryMessages', { cid, limit: 10 });
  expect(messages.map(({ text }) => text)).toEqual(['We are in the tunnel', 'This is what it looks like']);
  // The photo is still shown from its copy, whatever the network does.
  await phone.openChat('Family');
  await phone.sees(PREVIEW);
  phone.setNetwork('none');
  await phone.sees('Waiting for network...');
  phone.setNetwork('internet');
  await phone.say('Daylight');
  await phone.until(async () => (await newest())?.text === 'Daylight', 'the last words');
  expect(await newest()).toMatchObject({ attachments: [{ title: 'a.png', image_url: expect.any(String) }] });
  await expect.poll(kept).toEqual(left);
  phone.restart();
  await phone.openChat('Family');
  expect(kept()).toEqual([]);

  phone.setNetwork('none');
  await phone.say('Nobody may read this');
  await expect.poll(kept).toHaveLength(1);
  phone.back();
  await phone.press('Settings');
  await phone.press('Sign out');
  await phone.answer('Sign out');
  await phone.sees('Ask to join');
  expect(kept).toThrow();
});

test('whoever the system ended behind the camera is back in their chat, with the photo and the half-typed text', async () => {
  const server = await startServer();
  const { ann, cid, newest } = await familyChat(server);
  const phone = await signIn(server, ann);
  const { device } = phone;
  const notes = () => readdirSync(new URL('picking', device.documents), { recursive: true });
  const isForgotten = () => phone.until(() => !notes().join().includes('json'), 'the chat to be forgotten');
  async function takePhoto() {
    await phone.press('Add a photo, video or file');
    await phone.press('Take a photo');
  }
  /** Gives the file in which the camera leaves its photo. */
  async function endBehindCamera() {
    await takePhoto();
    const target = await phone.until(() => device.cameraTarget, 'the camera');
    phone.app.end();
    device.cameraTarget = undefined;
    return target;
  }

  await phone.openChat('Family');
  await phone.fill(TEXT_BOX, 'Look at this');
  device.line.stall();
  device.picks.push({ uri: pathToFileURL(PHOTO).href, fileName: 'Earlier.png', width: 800, height: 600 });
  await phone.press('Add a photo, video or file');
  await phone.press('Photo or video');
  await phone.until(
    () => existsSync(new URL('recordings/1/entry.json', device.documents)),
    'the first photo',
  );
  copyFileSync(PHOTO, await endBehindCamera());
  device.line.mend();
  phone.restart();
  await phone.sees(PREVIEW);
  await phone.sees('Look at this');
  await phone.press('Send');
  await phone.until(async () => (await newest())?.attachments?.[0]?.image_url, 'the photo');
  expect(await newest()).toMatchObject({ attachments: [{ title: 'Earlier.png' }, {}], text: 'Look at this' });

  // Closed without a photo.
  await endBehindCamera();
  phone.restart();
  await phone.sees(TEXT_BOX);
  await isForgotten();
  expect(phone.find(PREVIEW)).toBeUndefined();

  // Sent while it still uploads, a photo comes back with its message alone.
  device.line.stall();
  device.picks.push({ uri: pathToFileURL(PHOTO).href, width: 800, height: 600 });
  await takePhoto();
  await phone.sees(PREVIEW);
  await isForgotten();
  device.line.mend();

  copyFileSync(PHOTO, await endBehindCamera());
  await server.call(ann, 'removeMembers', { cid, user_ids: [ann.id] });
  phone.restart();
  await isForgotten();
  await phone.isHome();
});
