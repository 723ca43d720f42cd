/*
 * Checks the notification list, and the single pill outside it, against a connected test client in
 * a browser. Most tests go through `showList`, which mounts a list in a known place and hands back
 * the means to add notifications and to read what the client still holds. Screen and client are
 * checked separately, because a notification can be held without being shown.
 */
import { page } from 'vitest/browser';
import type { NotificationOptions, NotificationRecord } from '../../../clients/chat';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { connectClient, flushSync, render, renderHook } from '../../testing';
import { mergeThemes } from '../../theme/mergeThemes';
import { Notification } from './Notification';
import { NotificationList, type NotificationListProps } from './NotificationList';
import { getEntryDirection } from './presentation';

/**
 * Ten minutes in milliseconds, so that a notification counts as timed but does not run out during
 * a test.
 */
const LONG = 600_000;
const list = page.getByTestId('notification-list');
const item = page.getByTestId('notification-list-item');
const closeButton = page.getByRole('button', { name: 'Dismiss notification' });

/**
 * The hook is rendered inside the same provider as the list, so what `add` sends is aimed at the
 * place `here` / `channel` unless its tags name another.
 */
async function showList(props?: NotificationListProps) {
  const { client } = await connectClient();
  const { result, unmount } = renderHook(useNotificationApi, {
    client,
    wrapper: ({ children }) => (
      <NotificationTargetProvider hostId="here" panel="channel">
        {children}
        <NotificationList {...props} />
      </NotificationTargetProvider>
    ),
  });
  // Flushed, so that the list has already rendered when `add` returns and a test can look at it at
  // once.
  const add = (message: string, options?: NotificationOptions) =>
    flushSync(() => result.current.addNotification({ message, options, origin: { emitter: 'Test' } }));
  // Reads the client and not the screen, to tell a removed notification from a hidden one.
  const held = () => client.notifications.notifications.map(({ message }) => message);
  return { add, client, held, unmount };
}

test("the client's failure shows in the mounted list as an alert, and goes by itself", async () => {
  const { client } = await showList();
  // Faked only once the client is connected, but before the failure is added, so that its 3000 ms
  // run on the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const options = { duration: 3000, type: 'api:message:send:failed' };
  flushSync(() => client.notifications.addError({ message: '500', options, origin: { emitter: 'Test' } }));

  const alert = page.getByRole('alert', { includeHidden: true }).element();
  expect(alert).toHaveTextContent('Send message request failed');
  expect(alert).toHaveAttribute('aria-live', 'assertive');
  // It has a duration and is not persistent, so it needs no button.
  expect(page.getByTestId('notification-close-button').query()).toBeNull();
  flushSync(() => vi.advanceTimersByTime(3000));
  expect(list.query()).toBeNull();
});

test('a persistent notification outlasts timed ones, runs its action and is closed by hand', async () => {
  const { add, held } = await showList();
  const handler = vi.fn();
  add('Allow the microphone', { actions: [{ handler, label: 'Open Settings' }], severity: 'warning' });
  add('Copied', { duration: LONG });
  // "Copied" had ten minutes to run. That it is gone already shows that it gave way to the
  // persistent one and did not time out.
  await expect.poll(held).toEqual(['Allow the microphone']);

  await page.getByRole('button', { name: 'Open Settings' }).click();
  expect(handler).toHaveBeenCalledOnce();
  await closeButton.click();
  await expect.element(list).not.toBeInTheDocument();
  expect(held()).toEqual([]);
});

// The nine repeats make 90 characters without a space, so the text can only fit by breaking inside
// the word.
test('a long address in the text breaks before the close button', async () => {
  const { add } = await showList();
  const message = `Could not open https://recipes.example/${'apple_pie_'.repeat(9)}`;
  add(message);
  await expect.element(closeButton).toBeVisible();
  const text = item.getByText(message).element().getBoundingClientRect();
  expect(text.right).toBeLessThan(closeButton.element().getBoundingClientRect().left);
});

// The type serves as the key of the shown item. Two of type `pin` share one element, whose text
// changes in place; `mute` brings a new key and therefore a new element.
test('a notification of the same type takes the place of the shown one; another type enters anew', async () => {
  const { add } = await showList();
  add('Pinned', { duration: LONG, type: 'pin' });
  const first = item.element();
  add('Pinned again', { duration: LONG, type: 'pin' });
  expect(first).toHaveTextContent('Pinned again');
  add('Muted', { duration: LONG, type: 'mute' });
  // Polled, because the leaving item may stay in the document until its exit animation is over.
  await expect.poll(() => item.elements().map((element) => element.textContent)).toEqual(['Muted']);
  expect(item.element()).not.toBe(first);
});

test('what is filtered, for the system or for another place is not shown, and a list clears only its own', async () => {
  const { add, held, unmount } = await showList({ filter: ({ message }) => message !== 'filtered' });
  add('filtered');
  add('system', { tags: ['system'] });
  add('elsewhere', { tags: ['target:thread'] });
  expect(list.query()).toBeNull();
  unmount();
  // `filtered` was never shown but named no other place, so it is gone with the list. The other
  // two belong elsewhere and stay with the client.
  expect(held()).toEqual(['system', 'elsewhere']);
});

// A panel by itself is enough to match the place around the list, but a `hostId` by itself is not,
// even when it is the right one.
test.each<[NotificationListProps, boolean]>([
  [{ panel: 'channel' }, true],
  [{ panel: 'thread' }, false],
  [{ hostId: 'here' }, false],
  [{ hostId: 'there', panel: 'channel' }, false],
])('a list given %j serves the place around it: %s', async (props, serves) => {
  const { add } = await showList(props);
  add('Hello');
  expect(list.query() !== null).toBe(serves);
});

// The window is 390 by 844 and the inset 16, so an offset of 40 puts the edge 56 away. An offset
// for the edge that the list does not lie at changes nothing.
test.each<[NotificationListProps, Partial<DOMRect>]>([
  [{ topOffset: 40 }, { bottom: 844 - 16, left: 16, right: 390 - 16 }],
  [{ bottomOffset: 40 }, { bottom: 844 - 56 }],
  [{ bottomOffset: 40, verticalAlignment: 'top' }, { top: 16 }],
  [{ topOffset: 40, verticalAlignment: 'top' }, { top: 56 }],
])('a list given %j lies at %j and lets touches beside the pill through', async (props, edges) => {
  const { add } = await showList(props);
  add('Hello');
  const frame = list.element().getBoundingClientRect();
  expect(frame.toJSON()).toMatchObject(edges);
  // The point lies 2 inside the frame's left edge and at half the height of a 48-point pill, thus
  // beside the centred pill. The element found there must not belong to the list.
  expect(list.element().contains(document.elementFromPoint(frame.left + 2, frame.top + 24))).toBe(false);
});

// Without a list there is no `onDismiss`, so the close button has to remove the record from the
// client itself.
test.each([
  ['success', true],
  ['loading', true],
  ['info', false],
] as const)(
  'outside a list, a notification of severity %s (icon: %s) closes itself',
  async (severity, hasIcon) => {
    const { client } = await connectClient();
    const message = `This is of severity ${severity}`;
    client.notifications.add({ message, options: { severity }, origin: { emitter: 'Test' } });
    render(<Notification notification={client.notifications.notifications[0]!} />, { client });
    expect(page.getByTestId('notification-icon').query() !== null).toBe(hasIcon);
    // None of these is an error, so in a browser the text has to arrive in the announcer's region.
    await expect.element(page.getByTestId('live-region')).toHaveTextContent(message);
    await closeButton.click();
    expect(client.notifications.notifications).toEqual([]);
  },
);

test("an app's own severity icon gets the pill's colour, be it made of lines or of filled shapes", async () => {
  const { client } = await connectClient();
  const Icon = vi.fn(() => null);
  client.notifications.add({ message: '', options: { severity: 'success' }, origin: { emitter: 'Test' } });
  const [notification] = client.notifications.notifications;
  render(<Notification notification={notification!} />, { client, components: { icons: { Check: Icon } } });
  const color = mergeThemes({ scheme: 'light' }).semantics.textOnInverse;
  expect(Icon).toHaveBeenCalledWith(expect.objectContaining({ fill: color, stroke: color }), undefined);
});

// The metadata is asked first. A value that is no direction, such as "aslant", is passed over as
// if absent, and if neither place has a valid one the result is undefined.
test.each([
  ['left', 'right', 'left'],
  ['aslant', 'right', 'right'],
  [undefined, 'aslant', undefined],
])('with the direction %s in its metadata and %s in its origin it enters from %s', (own, inOrigin, side) => {
  // Holds just the fields that the function reads, hence the cast below.
  const record = { metadata: { entryDirection: own }, origin: { context: { entryDirection: inOrigin } } };
  expect(getEntryDirection(record as NotificationRecord)).toBe(side);
});
