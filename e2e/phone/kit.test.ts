import { pathToFileURL } from 'node:url';
import { familyChat } from '../harness/familyChat';
import { openKit, signIn, startPhone, startServer } from './harness/journey';
import { TEXT_BOX } from './harness/Phone';

const PICTURE = pathToFileURL('app/assets/icon.png').href;
const SIZE = { width: 800, height: 600 };

test("a poll is made in the kit's form, and voted on there and in the app", async () => {
  const server = await startServer();
  const { ann, ben, cid, newest } = await familyChat(server);
  const [kit, app] = await Promise.all([openKit(server, ann, cid), signIn(server, ben)]);

  await kit.press('Add an attachment');
  await kit.press('Poll');
  await kit.fill('create-poll-question', 'Where to?');
  for (const [at, text] of ['Sea', 'Hills', 'Home'].entries()) await kit.fill(`Option ${at + 1}`, text);
  await kit.sees('Option 4');
  const handles = kit.app.screen.views.filter(({ props }) => props.testID === 'create-poll-option-handle');
  await kit.swipe(handles[2]!, 0, -60);
  await kit.until(() => kit.find('Option 2')?.text === 'Home', 'the new order');
  await kit.press('Create the poll');
  await kit.seesNo('Create Poll');
  await expect
    .poll(async () => (await newest())?.poll?.options.map(({ text }) => text))
    .toEqual(['Sea', 'Home', 'Hills']);

  await app.openChat('Family');
  for (const phone of [kit, app]) await phone.press('poll-vote-button');
  await kit.press('View Results');
  await kit.sees('2 votes');
});

test("a photo is chosen from the phone's library in the kit's own picker", async () => {
  const server = await startServer();
  const { ann, cid, newest } = await familyChat(server);
  const library = [{ ...SIZE, duration: 0, filename: 'Lake.png', id: '1', mediaType: 'photo', uri: PICTURE }];
  const phone = await openKit(server, ann, cid, library);

  await phone.press('Add an attachment');
  const { faults } = phone.device;
  await expect.poll(() => faults).toEqual([expect.stringContaining('needs a wide permission')]);
  faults.pop();
  await phone.press('Choose picture');
  await phone.reach('Remove attachment');
  phone.back();
  await phone.press('Send');
  await expect.poll(async () => (await newest())?.attachments).toMatchObject([{ title: 'Lake.png' }]);
});

test('one lost request for the token costs the kit a moment, and not its chats', async () => {
  const server = await startServer();
  const { ann, cid } = await familyChat(server);
  const { fetch } = globalThis;
  const asked = vi.spyOn(globalThis, 'fetch');
  onTestFinished(() => asked.mockRestore());
  let times = 0;
  asked.mockImplementation((address, options) => {
    // The host has asked once before, for its member's name.
    const isLost = String(address).endsWith('/me') && ++times === 2;
    return isLost ? Promise.reject(new TypeError('fetch failed')) : fetch(address, options);
  });
  const phone = await startPhone(server, ann.name, { host: { cid, session: ann.session } });
  const { faults } = phone.device;
  await expect.poll(() => faults).toEqual([expect.stringContaining('its token could not be fetched')]);
  faults.pop();
  await phone.sees(TEXT_BOX);
});
