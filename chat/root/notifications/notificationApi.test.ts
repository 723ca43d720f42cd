/*
 * Covers how the API completes a payload before it reaches the manager, and how long a target set
 * for an operation holds. It also checks the filter for cancelled uploads and the store for an
 * app's own notices. Managers are made anew in each test, whereas the app's store is shared by the
 * module and has to be left empty.
 */
import {
  CanceledError,
  NotificationManager,
  type NotificationOptions,
  type NotificationRecord,
} from '../../../clients/chat';
import { excludeCanceledUploadNotifications } from './filters';
import { closeInAppNotification, inAppNotificationsStore, openInAppNotification } from './inAppNotifications';
import { type AddNotificationOptions, createNotificationApi } from './notificationApi';
import { getNotificationActionTarget } from './targetRegistries';

const here = { hostId: 'here', panel: 'channel' };
const payload = (options?: NotificationOptions) => ({ message: 'Hi', options, origin: { emitter: 'Test' } });
const record = (options?: NotificationOptions): NotificationRecord => ({
  ...payload(),
  ...options,
  createdAt: 0,
  id: 'n',
});

/**
 * Sends one payload through the API of the place "here" and returns the record as the manager
 * holds it.
 */
function added(options?: NotificationOptions, how?: AddNotificationOptions) {
  const manager = new NotificationManager();
  createNotificationApi(manager, here).addNotification(payload(options), how);
  return manager.notifications[0]!;
}

// The current place is added only if neither the options nor the tags name one. Panels go before a
// target, and a tag that is already there is not doubled. An empty list of panels still counts as
// a choice, so the notification gets no place and no tags.
test.each<[string[] | undefined, AddNotificationOptions, string[] | undefined]>([
  [undefined, {}, ['target:channel:here']],
  [['a'], { target: { hostId: 't', panel: 'thread' } }, ['target:thread:t', 'a']],
  [['target:thread'], {}, ['target:thread']],
  [['a', 'target:y'], { target: here, targetPanels: ['x', 'y'] }, ['target:x', 'target:y', 'a']],
  [undefined, { targetPanels: [] }, undefined],
])('the tags %j added with %j become %j', (tags, how, expected) => {
  expect(added({ tags }, how).tags).toEqual(expected);
});

// A type of its own goes before the incident. Otherwise the incident's status ends the type, then
// the severity, with "error" written as "failed". If both are missing, the type has three parts
// and no trailing colon.
test.each<[NotificationOptions, string | undefined, string]>([
  [{ severity: 'error' }, undefined, 'api:poll:end:failed'],
  [{ severity: 'info' }, undefined, 'api:poll:end:info'],
  [{ severity: 'error' }, 'blocked', 'api:poll:end:blocked'],
  [{}, undefined, 'api:poll:end'],
  [{ type: 'own' }, 'blocked', 'own'],
])('%j with an incident of status %s has the type %s', (options, status, type) => {
  const incident = { domain: 'api', entity: 'poll', operation: 'end', status };
  expect(added(options, { incident }).type).toBe(type);
});

// Both notifications come from the same API, but only the one without the system tag is removed
// with the panel.
test('a system notification has no place, and outlasts the clearing of one', () => {
  const manager = new NotificationManager();
  const api = createNotificationApi(manager, here);
  const id = api.addSystemNotification(payload({ tags: ['a'] }));
  api.addNotification(payload());
  api.removeNotificationsForCurrentPanel();
  expect(manager.notifications).toMatchObject([{ id, tags: ['system', 'a'] }]);
});

test("an operation's target holds for its run, also when it fails", async () => {
  const manager = new NotificationManager();
  const run = createNotificationApi(manager, here).runWithNotificationTarget(() =>
    Promise.reject(new Error('Refused')),
  );
  // Checked before the run is awaited: the target is registered synchronously, so it already holds
  // while the operation is pending.
  expect(getNotificationActionTarget(manager)).toBe(here);
  await expect(run).rejects.toThrow('Refused');
  // The registration is undone on rejection too, or later notifications would still go to this
  // place.
  expect(getNotificationActionTarget(manager)).toBeUndefined();
});

// The id is an empty string because there is no manager to give one, while the operation's result
// is passed through.
test('without a manager an operation still runs', async () => {
  const api = createNotificationApi(undefined, here);
  expect(api.addSystemNotification(payload())).toBe('');
  expect(await api.runWithNotificationTarget(async () => 7)).toBe(7);
});

// Both kinds of cancellation hide a failed upload. An upload without a known cause is kept, as is
// a cancelled operation of another type.
test.each([
  ['api:attachment:upload:failed', new CanceledError(), false],
  ['api:attachment:upload:failed', new DOMException('', 'AbortError'), false],
  ['api:attachment:upload:failed', new Error('Too large'), true],
  ['api:attachment:upload:failed', undefined, true],
  ['api:message:send:failed', new CanceledError(), true],
])('%s caused by %s is kept: %s', (type, originalError, kept) => {
  expect(excludeCanceledUploadNotifications(record({ originalError, type }))).toBe(kept);
});

test("the app's own list holds each id once", () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Puts the real console back even if an expectation fails.
  onTestFinished(() => warn.mockRestore());
  const held = () => inAppNotificationsStore.getLatestValue().notifications;

  openInAppNotification(record());
  openInAppNotification(record());
  openInAppNotification({ ...record(), id: '' });
  closeInAppNotification('other');
  expect(held()).toHaveLength(1);
  // The repeated id and the empty id warn once each. Closing an id that is not held does not.
  expect(warn).toHaveBeenCalledTimes(2);
  closeInAppNotification('n');
  expect(held()).toEqual([]);
});
