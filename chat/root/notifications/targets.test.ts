/*
 * Checks how a notification finds the places that may show it: through its tags, the panel in its
 * origin, or the composer that raised it. The first tests give tags and hand-made records to the
 * functions of `targets`. The later ones register lists and operations on a manager and look at
 * which of them wins. Registrations are kept by manager, so each of those tests builds its own and
 * can leave entries behind without touching the next.
 */
import { NotificationManager, type NotificationRecord } from '../../../clients/chat';
import {
  getActiveNotificationTarget,
  registerActiveNotificationTarget,
  registerNotificationActionTarget,
  resolveNotificationTargetTagIfNeeded,
} from './targetRegistries';
import {
  addNotificationTargetTag,
  getNotificationTargetPanel,
  getNotificationTargetPanels,
  isNotificationForPanel,
  isNotificationForTarget,
  parseNotificationTargetTag,
} from './targets';

/**
 * `family` and `cousins` share a panel and differ in host id, which separates a match on the exact
 * place from a match on the panel alone.
 */
const family = { hostId: 'channel:group:family', panel: 'channel' };
const cousins = { hostId: 'channel:group:cousins', panel: 'channel' };
const anyChannel = { panel: 'channel' };
const thread = { hostId: 'thread:m1', panel: 'thread' };
/**
 * The host id has colons of its own: after the prefix, the first `channel` is the panel and
 * `channel:group:family` is the host id.
 */
const FAMILY_TAG = 'target:channel:channel:group:family';
const composer = { channel: { cid: 'group:family' } };

const record = (tags?: string[], context?: object): NotificationRecord => ({
  createdAt: 0,
  id: 'n',
  message: '',
  origin: { context: { ...context }, emitter: 'Test' },
  tags,
});

test.each([
  [FAMILY_TAG, family],
  ['target:channel', anyChannel],
  ['target:channel:', anyChannel],
  ['target:', undefined],
  ['target::host', undefined],
  ['Target:channel', undefined],
])('the tag "%s" names %j', (tag, target) => {
  // The strict comparison also fails on `hostId: undefined`, so a tag without a host must give an
  // object that lacks the key.
  expect(parseNotificationTargetTag(tag)).toStrictEqual(target);
});

test('a target tag is put first and stands once', () => {
  // The new tag equals one that is already there, and the copy in front is the one that stays.
  expect(addNotificationTargetTag('thread', ['a', 'target:thread'])).toEqual(['target:thread', 'a']);
  expect(addNotificationTargetTag('', ['a'])).toEqual(['a']);
});

// In the row with two tags both panels are reported, yet only `family` shows it: once a tag with a
// host id exists, the bare `target:thread` no longer opens a place.
test.each([
  ['a host tag', record([FAMILY_TAG]), [family], ['channel']],
  ['a panel tag', record(['target:channel']), [family, cousins, anyChannel], ['channel']],
  ['a host tag beside a panel tag', record(['target:thread', FAMILY_TAG]), [family], ['thread', 'channel']],
  ['a panel in its origin', record([], { composer, panel: 'thread' }), [thread], ['thread']],
  ['an invalid panel in its origin', record([], { panel: 'a:b' }), [], []],
  ["a channel's composer", record(undefined, { composer }), [family], ['channel']],
  ["a thread's composer", record([], { composer: { ...composer, threadId: 'm1' } }), [thread], ['thread']],
  ['nothing', record(['other']), [], []],
])('where a notification with %s shows', (_, notification, places, panels) => {
  const all = [family, cousins, anyChannel, thread];
  expect(all.filter((target) => isNotificationForTarget(notification, target))).toEqual(places);
  expect(getNotificationTargetPanels(notification)).toEqual(panels);
  expect(getNotificationTargetPanel(notification)).toBe(panels[0]);
  // `thread` comes first because the row with two panels expects them in tag order.
  expect(['thread', 'channel'].filter((panel) => isNotificationForPanel(notification, panel))).toEqual(
    panels,
  );
});

test('an arriving notification goes to its composer, else the running operation, else the latest list', () => {
  const manager = new NotificationManager();
  const place = (notification: NotificationRecord) => {
    resolveNotificationTargetTagIfNeeded(manager, notification);
    // A second call must change nothing: either the first one wrote a tag, which now counts as
    // explicit, or there is still nothing to write.
    expect(resolveNotificationTargetTagIfNeeded(manager, notification)).toBe(false);
    return notification.tags;
  };

  expect(place(record())).toBeUndefined();
  registerActiveNotificationTarget(manager, { panel: 'channel-list' });
  expect(place(record(['a']))).toEqual(['target:channel-list', 'a']);
  registerNotificationActionTarget(manager, thread);
  expect(place(record())).toEqual(['target:thread:thread:m1']);
  expect(place(record([], { composer }))).toEqual([FAMILY_TAG]);
  // A panel in the origin counts as explicit, so the composer is not asked and no tag is written.
  expect(place(record([], { composer, panel: 'thread' }))).toEqual([]);
});

test('lists may leave in any order, and each manager has its own', () => {
  const manager = new NotificationManager();
  // The first and third registration hold the very same object, so leaving has to go by
  // registration and not by target.
  const [first, second, third] = [family, cousins, family].map((target) =>
    registerActiveNotificationTarget(manager, target),
  );
  expect(getActiveNotificationTarget(new NotificationManager())).toBeUndefined();

  // The second call finds its entry gone. It must not take away the third registration, which has
  // the same target.
  first!();
  first!();
  expect(getActiveNotificationTarget(manager)).toBe(family);
  third!();
  expect(getActiveNotificationTarget(manager)).toBe(cousins);
  second!();
  expect(getActiveNotificationTarget(manager)).toBeUndefined();
});
