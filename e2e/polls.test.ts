import { expectAccessible } from './harness/accessibility';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';
import type { Person } from './harness/Person';

const vinto = setUpJourney();

const textsOf = ({ page }: Person, testId: string) =>
  expect.poll(() => page.getByTestId(testId).allInnerTexts());

async function dragOption({ page }: Person, from: number, to: number) {
  const handles = page.getByTestId('create-poll-option-handle');
  await handles.nth(from).hover();
  await page.mouse.down();
  const target = (await handles.nth(to).boundingBox())!;
  await page.mouse.move(target.x + target.width / 2, target.y + target.height / 2, { steps: 30 });
  await page.mouse.up();
}

test('a poll made in the kit’s form is voted on in the app, and both see the result', async () => {
  const { ann: annsAccount, ben: bensAccount, cid } = await familyChat(vinto.server);
  const [ann, ben] = await Promise.all([
    vinto.host(annsAccount, 'PollMaker', { cid }),
    vinto.signIn(bensAccount),
  ]);

  await ann.press('New poll');
  await ann.fill('Questions', 'Where to?');
  for (const [at, text] of ['Sea', 'Hills', 'Home'].entries()) await ann.fill(`Option ${at + 1}`, text);
  await dragOption(ann, 2, 0);
  await expect.poll(() => ann.page.getByLabel('Option 1').inputValue()).toBe('Home');
  await ann.page.getByRole('switch', { name: 'Add a comment' }).click();
  await expectAccessible(ann, 'Create Poll');
  await ann.press('Create the poll');
  await ann.seesNo('Create Poll');

  await textsOf(ben, 'channel-preview-message').toEqual(['Where to?']);
  await ben.openChat('Family');
  await textsOf(ben, 'poll-option').toEqual(['Home\n0', 'Sea\n0', 'Hills\n0']);
  await ben.page.getByRole('radio', { name: 'Hills' }).click();
  await ben.press('Add a comment');
  await ben.page.keyboard.type('Only with a picnic');
  await expectAccessible(ben, 'Cancel');
  await ben.page.keyboard.press('Enter');
  await expectAccessible(ben, 'View 1 comment');
  for (const person of [ann, ben]) await textsOf(person, 'poll-option-count').toEqual(['0', '0', '1']);

  await ann.press('View 1 comment');
  await expectAccessible(ann, 'Only with a picnic');
  await ann.press('Close');
  await ann.press('End Vote');
  await ben.sees('Poll has ended');
  await ben.press('View Results');
  await expect
    .poll(() => ben.page.getByTestId('poll-results-item').first().innerText())
    .toMatch(/Hills\s1 vote.*Ben/s);
  await expectAccessible(ben, 'Poll Results');
  await ben.page.keyboard.press('Escape');
  await ben.seesNo('Poll Results');
  await ben.press('Back');
  await textsOf(ben, 'channel-preview-message').toEqual(['You voted: Hills']);
});
