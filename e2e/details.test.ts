/*
 * Works through the details screen of one group as Ann, while Dora's full app shows whether each
 * change reaches others. The group is filled through the server first, so that its lists of pins,
 * files and pictures have something to find. Dora begins outside the group, is added, sees it
 * renamed and is removed again, so the member count goes from 3 to 4 and back.
 */
import { expectAccessible } from './harness/accessibility';
import { albumOf } from './harness/album';
import { familyChat } from './harness/familyChat';
import { photo } from './harness/files';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

test("the kit's details screen changes a group, finds what is in it, and the app follows", async () => {
  const { server } = vinto;
  const { ann, ben, benSays, cid } = await familyChat(server);
  const dora = await server.admit('Dora');
  const album = albumOf(server, ben, cid);
  // Two photos and a video make three items, which the gallery later counts as "2 of 3".
  await album.send(await album.photo('teal'), await album.photo('orange'), await album.video());
  await album.send({
    asset_url: await server.upload(ben),
    custom: { file_size: 15 },
    title: 'List.txt',
    type: 'file',
  });
  for (const text of ['Der Schlüssel liegt im Schuppen', 'Lunch at one']) {
    await server.call(ben, 'setPinned', { message_id: (await benSays(text)).message.id, pinned: true });
  }
  // Both pages open after the content is in place, and Dora's must be up before she is added.
  const [host, app] = await Promise.all([vinto.host(ann, 'Details', { cid }), vinto.signIn(dora)]);
  const { page } = host;
  // Finds the dialog by its name and then waits until none is left, so the next press is not
  // blocked.
  const closeList = async (name: string) => {
    await host.press('Close', page.getByRole('dialog', { name }));
    await host.seesNo(page.getByRole('dialog'));
  };
  await expectAccessible(host, '3 members');

  await host.press('Add people');
  await expectAccessible(host, 'Already a member');
  await host.fill('Search users to add', 'dor');
  await host.seesNo('Already a member');
  await host.press('Select Dora');
  await host.press('Confirm add members');
  await host.sees('4 members');
  // The group appears in Dora's running app without a reload.
  await app.sees('Family');

  await host.press('Edit');
  await host.fill('Channel name', 'The Bergs');
  await host.press('Upload a picture');
  await expectAccessible(host, 'Choose Image');
  // Waiting and pressing start together, because the file chooser event comes as a result of the
  // press.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), host.press('Choose Image')]);
  await chooser.setFiles(await photo('purple'));
  await host.sees(page.locator('img[src^="blob:"]').locator('..'));
  await host.press('Confirm edit channel');
  await app.sees('The Bergs');
  await app.sees(app.page.locator('img[src*="purple"]').locator('..'));

  await page.getByRole('switch', { name: 'Mute Group' }).click();
  await host.sees(page.getByRole('heading', { name: 'The Bergs, Muted' }));

  await host.press('Pinned messages');
  await expectAccessible(host, 'Lunch at one');
  // The capitals must find "Schlüssel", umlaut included, and leave the other pinned message out.
  await host.fill('Search pinned messages', 'SCHLÜSSEL');
  await host.seesNo('Lunch at one');
  await host.sees('Der Schlüssel liegt im Schuppen');
  await closeList('Pinned messages');

  await host.press('Files');
  await expectAccessible(host, 'List.txt');
  await closeList('Files');

  await host.press('Photos and videos');
  const tiles = page.getByRole('button', { name: /^Picture/ });
  await expectAccessible(host, tiles);
  // Counting starts at 0, so this opens the second tile.
  await tiles.nth(1).click();
  await host.sees('2 of 3');
  expect(await page.getByTestId('image-gallery').count()).toBe(1);
  // Escape must close the gallery alone: the list beneath it is still needed for the step after.
  await page.keyboard.press('Escape');
  await host.seesNo('2 of 3');
  await closeList('Photos and videos');

  await page.getByRole('button', { name: /^Dora/ }).click();
  await expectAccessible(host, 'Remove User');
  await host.press('Remove User');
  await host.answer('Remove');
  await host.sees('3 members');
  await app.seesNo('The Bergs');
});
