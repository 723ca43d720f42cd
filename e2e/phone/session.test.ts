import { familyChat } from '../harness/familyChat';
import { signIn, startPhone, startServer } from './harness/journey';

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
