/*
 * Opens real alerts in the browser and answers them by keyboard, mouse and slow taps. `ask` shows
 * one with two choices and returns a list that fills with whatever callback ran, so an empty list
 * means that nobody has answered yet. The tests follow an alert through its life: focus, its place
 * above a modal, being set aside and put back, and closing without an outcome.
 */
import { Button, Pressable, StyleSheet, TextInput } from 'react-native';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { slowHand } from '../../testing/slowHand';
import { Modal } from '../Modal';
import { setAlertsAside, showAlert } from './alert';
import type { AlertOptions } from './types';

const alert = page.getByRole('alertdialog');

/**
 * Its own `onDismiss` comes after the given options and so wins over one passed in.
 */
function ask(options?: AlertOptions) {
  const outcomes: string[] = [];
  showAlert(
    'Delete <b>it</b>?',
    'It is gone for good.',
    [
      { text: 'Delete', style: 'destructive', onPress: () => outcomes.push('delete') },
      { text: 'Cancel', style: 'cancel', onPress: () => outcomes.push('cancel') },
    ],
    { ...options, onDismiss: () => outcomes.push('dismissed') },
  );
  return outcomes;
}

test('it is named by its texts, starts on the harmless button and gives the focus back', async () => {
  mount(<TextInput autoFocus />);
  const outcomes = ask();
  // The tags stay visible because the title is added as text, not parsed as markup.
  await expect.element(alert).toHaveAccessibleName('Delete <b>it</b>?');
  await expect.element(alert).toHaveAccessibleDescription('It is gone for good.');
  await userEvent.keyboard('{Enter}');
  expect(outcomes).toEqual(['cancel']);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
});

test('it stands above a modal, keeps Escape from it, and outlasts it', async () => {
  const onRequestClose = vi.fn();
  const { rerender } = mount(
    <Modal onRequestClose={onRequestClose}>
      <TextInput />
    </Modal>,
  );
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  const first = ask();
  await userEvent.keyboard('{Escape}');
  // Without `cancelable`, Escape counts as the cancel button; with it, `onDismiss` would run
  // instead.
  expect(first).toEqual(['cancel']);
  expect(onRequestClose).not.toHaveBeenCalled();

  const second = ask();
  // The alert hangs on the body and not in the modal, so it stays when the modal goes.
  rerender(null);
  await alert.getByRole('button', { name: 'Delete' }).click();
  expect(second).toEqual(['delete']);
  await expect.element(alert).not.toBeInTheDocument();
});

test.each([
  [undefined, []],
  [true, ['dismissed']],
])('with cancelable %s a tap outside gives %j', async (cancelable, expected) => {
  const outcomes = ask({ cancelable });
  await page.getByText('It is gone for good.').click();
  expect(outcomes).toEqual([]);
  // This is 40 px above the box, on the backdrop, whose events have the dialog itself as their
  // target.
  await alert.click({ position: { x: 20, y: -40 }, force: true });
  expect(outcomes).toEqual(expected);
});

test('a second tap on what has asked does not answer it', async () => {
  let outcomes: string[] = [];
  const onPress = () => {
    outcomes = ask();
  };
  mount(<Pressable onPress={onPress} style={StyleSheet.absoluteFill} />);
  // This alert's answers are dropped. It serves to find the place of the Delete button, and once
  // closed it lays the page bare there.
  ask();
  const tap = slowHand();
  const place = await tap(alert.getByRole('button', { name: 'Delete' }));
  // Late enough to count, so it presses the page, which asks anew with Delete in the same place.
  await tap(place, 1000);
  await expect.element(alert).toBeVisible();
  // Only 600 ms after the tap that asked, so it is refused; the next one makes it 1000 ms and
  // answers.
  await tap(place, 600);
  expect(outcomes).toEqual([]);
  await tap(place, 400);
  expect(outcomes).toEqual(['delete']);
});

test('set aside for a while, alerts let the page be used, and then ask again in their order', async () => {
  const onPress = vi.fn();
  mount(<Button title="Accept" onPress={onPress} />);
  const [first, second] = [ask(), ask()];
  const putBack = setAlertsAside();
  await page.getByRole('button', { name: 'Accept' }).click();
  // The alerts still listen for Escape, but none is in the document, so none finds itself topmost.
  await userEvent.keyboard('{Escape}');
  expect([onPress.mock.calls.length, first, second]).toEqual([1, [], []]);

  putBack();
  // At once and again: no event of the closing may come late and count as an answer.
  setAlertsAside()();
  // They were put back in their old order, so the second is on top again and alone takes the key.
  await userEvent.keyboard('{Escape}');
  expect([first, second]).toEqual([[], ['cancel']]);
  await alert.getByRole('button', { name: 'Delete' }).click();
  expect(first).toEqual(['delete']);
  await expect.element(alert).not.toBeInTheDocument();
});

test('one that has nothing more to say does not come back', async () => {
  const end = new AbortController();
  ask({ signal: end.signal });
  const putBack = setAlertsAside();
  // Ending it while it is set aside strikes it from the unanswered ones, which are all that
  // `putBack` shows again.
  end.abort();
  putBack();
  await expect.element(alert).not.toBeInTheDocument();
});

test('a code in the message can be selected', async () => {
  showAlert('Code', 'ABCD-EFGH\n\nIt works once.');
  // The style sheet keeps the line breaks of a message, so a triple click selects the first line
  // alone.
  await alert.getByRole('paragraph').tripleClick({ position: { x: 10, y: 10 } });
  expect(getSelection()?.toString().trim()).toBe('ABCD-EFGH');
});
