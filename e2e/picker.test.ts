import { expectAccessible } from './harness/accessibility';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

test("photos chosen in the kit's own picker reach the other person", async () => {
  const { ann, ben, cid } = await familyChat(vinto.server);
  const [host, app] = await Promise.all([vinto.host(ann, 'PhotoPicker', { cid }), vinto.signIn(ben)]);
  await app.openChat('Family');

  await host.press('Add an attachment');
  const tiles = host.page.getByTestId('attachment-picker-item').getByRole('button');
  for (const place of [1, 0, 2, 0]) {
    const before = await tiles.nth(place).getAttribute('aria-pressed');
    await tiles.nth(place).click();
    await expect.poll(() => tiles.nth(place).getAttribute('aria-pressed')).not.toBe(before);
  }
  await expectAccessible(host, tiles.first());
  await host.press('Send');

  await expect.poll(() => app.page.getByRole('button', { name: /^Picture/ }).count()).toBe(2);
});
