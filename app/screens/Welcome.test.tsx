import { SafeAreaProvider } from 'react-native-safe-area-context';
import { page, userEvent } from 'vitest/browser';
import { beOnIPhone } from '../../testing/iPhone';
import { mount } from '../../testing/mount';
import { pending } from '../../testing/pending';
import { slowHand } from '../../testing/slowHand';
import { server } from '../circle/circle';
import { ServerError } from '../circle/ServerError';
import { button } from '../testing/browser';
import { Welcome } from './Welcome';

const field = (label: string) => page.getByLabelText(label, { exact: true });

function show(note = '', onIn = vi.fn()) {
  mount(
    <SafeAreaProvider>
      <Welcome note={note} onIn={onIn} />
    </SafeAreaProvider>,
  );
  return onIn;
}

test("an iPhone's browser first leads to the home screen, where whoever has joined here is a stranger", async () => {
  beOnIPhone(false);
  show();
  await expect.element(page.getByText('Put Vinto on your home screen')).toBeVisible();
  expect(field('Your name').query()).toBeNull();
  await button('Not now').click();
  await expect.element(field('Your name')).toBeVisible();
});

test.each([
  ['the app on the home screen', true, ''],
  ['somebody who was signed out in the browser', false, 'You were signed out.'],
  ['somebody at a Mac', false, '', 0],
])('%s is asked for a name at once', async (_, standalone, note, touchPoints?: number) => {
  beOnIPhone(standalone, touchPoints);
  show(note);
  await expect.element(field('Your name')).toBeVisible();
});

test('a name of blanks cannot ask to join; any other goes as typed, up to 40 characters', async () => {
  const join = vi.spyOn(server, 'join').mockResolvedValue();
  show();
  await field('Your name').fill('   ');
  await expect.element(button('Ask to join')).toBeDisabled();
  await userEvent.keyboard('{Enter}');
  await field('Your name').fill(` ${'b'.repeat(45)}`);
  await button('Ask to join').click();
  expect(join.mock.calls).toEqual([[` ${'b'.repeat(39)}`]]);
});

test('nobody asks twice while the next screen is on its way', async () => {
  const join = vi.spyOn(server, 'join').mockResolvedValue();
  const onIn = show('', vi.fn().mockReturnValue(pending().promise));
  await field('Your name').fill('Ben');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => onIn).toHaveBeenCalledOnce();
  await field('Your name').click();
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Ask to join')).toBeDisabled();
  expect(join).toHaveBeenCalledOnce();
});

test('a change of mode empties the note and the secret, and keeps the name', async () => {
  show('You were signed out.');
  await expect.element(page.getByRole('alert')).toHaveTextContent('You were signed out.');
  await field('Your name').fill('Ann');
  await button('I have a code for my account').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await field('Code').fill('ABCD');
  await button('Back').click();
  await button('I am the admin').click();
  await expect.element(field('Setup key')).toHaveValue('');
  await expect.element(field('Setup key')).toHaveAttribute('type', 'password');
  await expect.element(field('Your name')).toHaveValue('Ann');
  await expect.element(button('Sign in')).toBeDisabled();
});

test('a second tap on the way in by a code does not lead back from it', async () => {
  show();
  await expect.element(button('I have a code for my account')).toBeVisible();
  const tap = slowHand();
  const place = await tap(button('I have a code for my account'));
  await expect.element(field('Code')).toBeVisible();
  const { height, y } = button('Back').element().getBoundingClientRect();
  const onBack = [place[0], Math.max(y + 4, Math.min(place[1], y + height - 4))] as const;
  await tap(onBack, 900);
  expect(field('Code').query()).not.toBeNull();
  await tap(onBack, 100);
  await expect.element(field('Code')).not.toBeInTheDocument();
});

test('a refusal shows its sentence and keeps what was typed', async () => {
  vi.spyOn(server, 'recover').mockRejectedValue(new ServerError(403, 'That code is wrong.'));
  const onIn = show();
  await button('I have a code for my account').click();
  await field('Code').fill('ABCD');
  await button('Sign in').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That code is wrong.');
  await expect.element(field('Code')).toHaveValue('ABCD');
  await expect.element(button('Sign in')).toBeEnabled();
  expect(onIn).not.toHaveBeenCalled();
});
