/*
 * Takes Ann and Ben through direct chats, groups and a profile photo, checking on one page what
 * the other did. Both pages are opened once and shared by all the tests, which therefore run in
 * order and depend on where the previous one left each page.
 */
import sharp from 'sharp';
import { makeGroup } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
let ann: Member;
let ben: Member;

// Rose and Otto get accounts but no pages: they are there to be picked from lists.
beforeAll(async () => {
  [ann, ben] = await vinto.family(['Ann', 'Ben']);
  await vinto.server.admit('Rose');
  await vinto.server.admit('Otto');
});

const tick = (person: Person, name: string) => person.page.getByRole('checkbox', { name }).click();
const listed = (person: Person, list: string, name: string) =>
  person.page.getByRole('list', { name: list }).getByRole('listitem').filter({ hasText: name });

async function startChat(person: Person, name: string) {
  await person.press('New chat');
  await tick(person, name);
  await person.press('Start chat');
}

test('a direct chat is started, blocked and unblocked', async () => {
  await startChat(ann, 'Ben');
  await ann.sees('No messages. They go 12 hours after they are read.');
  await ann.say('Hello Ben');
  await ben.sees('Hello Ben');

  // Ben starts a chat that already exists, and must land in it with Ann's message rather than in
  // an empty one.
  await startChat(ben, 'Ann');
  await ben.sees('Hello Ben');

  await ann.press('Ben. Details');
  await ann.press('Block');
  await ann.answer('Block');
  await ann.isHome();
  await ben.say('Are you there?');
  // The refusal shows on Ben's own message.
  await ben.sees(ben.page.getByTestId('message-error'));

  await ann.press('Settings');
  await ann.press('Unblock');
  await ann.sees('Nobody.');
  await ann.press('Back');
  await ben.say('And now?');
  // Ann is back at her list, so the new message has to show up there.
  await ann.sees('And now?');
  // Leaves Ben at the list, from which the next test opens a chat.
  await ben.press('Back');
});

test('a group is made, renamed, added to and left', async () => {
  await ann.press('New chat');
  await tick(ann, 'Ben');
  await tick(ann, 'Rose');
  await ann.fill('Group name', '  Picnic ');
  await ann.press('Make group');
  await ben.openChat('Picnic');

  await ann.press('Picnic. Details');
  await ann.fill('Group name', 'Lake day');
  await ann.press('Save name');
  await ben.press('Lake day. Details');

  // The button is looked for inside Otto's row, since other people's rows could have one of the
  // same name.
  await ann.press('Add', listed(ann, 'Add someone', 'Otto'));
  // Otto was the last of the four outside the group, so the list disappears. It returns when Ben
  // leaves.
  await ann.seesNo('Add someone');
  await ben.sees(listed(ben, 'In this group', 'Otto'));

  await ben.press('Leave group');
  await ben.answer('Leave');
  await ben.isHome();
  await ben.seesNo('Lake day');
  await ann.sees(listed(ann, 'Add someone', 'Ben'));
  await ann.press('Back');
  await ann.sees(ann.page.getByRole('button', { name: 'Lake day. Details' }));
  await ann.press('Back');
});

test('whoever is taken out of the open chat is back at the list', async () => {
  const cid = await makeGroup(vinto, 'Gift', [ann.account, ben.account]);
  await ben.openChat('Gift');
  // Goes through the server, so Ben's open page learns of the removal without anybody pressing
  // anything there.
  await vinto.server.call(ann.account, 'removeMembers', { cid, user_ids: [ben.account.id] });
  await ben.isHome();
});

test('a photo of oneself is cut square and reaches the others', async () => {
  await vinto.server.call(ann.account, 'watchChannel', {
    member_ids: [ann.account.id, ben.account.id],
    message_limit: 1,
  });
  const buffer = await sharp({ create: { width: 1200, height: 700, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  await ann.press('Settings');
  // The wait is set up before the press, since the event could otherwise pass unnoticed.
  const choosing = ann.page.waitForEvent('filechooser');
  await ann.press('Add a photo');
  await (await choosing).setFiles({ name: 'me.png', mimeType: 'image/png', buffer });
  await ann.sees('Change photo');

  const shown = ben.page.locator('img[src*="me.jpg"]').first();
  // The picture went in as 1200 by 700, and its address must give the same 512 for height and
  // width.
  expect(await shown.getAttribute('src')).toContain('oh=512&ow=512');
  // `naturalWidth` is 0 until the image has loaded, so this proves that Ben's page can really
  // fetch it.
  await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
});
