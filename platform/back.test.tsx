/*
 * Presses Escape in a real browser and counts which back handlers hear of it. Handlers share one
 * list for the whole page, so `listen` removes each when its test ends.
 */
import { TextInput } from 'react-native';
import { onTestFinished } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { onBackPress } from './back';
import { Modal } from './Modal';

function listen(takesPress: boolean) {
  const handler = vi.fn(() => takesPress);
  const undo = onBackPress(handler);
  onTestFinished(undo);
  return Object.assign(handler, { undo });
}

test('Escape runs the handlers newest first, until one takes it', async () => {
  const handlers = [listen(true), listen(true), listen(false)];
  const counts = () => handlers.map((handler) => handler.mock.calls.length);
  await userEvent.keyboard('{Escape}');
  expect(counts()).toEqual([0, 1, 1]);
  // Without the second handler the press passes from the third, which declines, to the first: the
  // counts go from 0, 1, 1 to 1, 1, 2.
  handlers[1]!.undo();
  await userEvent.keyboard('{Escape}');
  expect(counts()).toEqual([1, 1, 2]);
});

test.each([
  [
    'an input that uses it',
    <TextInput key="input" autoFocus onKeyPress={(event) => event.preventDefault()} />,
  ],
  [
    'an open modal',
    <Modal key="modal">
      <TextInput />
    </Modal>,
  ],
])('%s keeps Escape for itself', async (_name, ui) => {
  // It would take any press that came through. The input prevents the keydown's default, while the
  // modal stops the release.
  const handler = listen(true);
  mount(ui);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(handler).not.toHaveBeenCalled();
});
