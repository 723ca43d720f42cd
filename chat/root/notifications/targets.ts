/*
 * Translates between notification tags and the places they name, and decides from tags and origin
 * where a notification shows. A tag reads `target:panel` or `target:panel:hostId`; the parser
 * drops whatever doesn't fit that form. The lookups go from exact to vague: tags with a host id,
 * then panels from tags or origin, then the composer. `setNotificationTargetTag` is the one
 * function here that changes a record; the others only compute.
 */
import type { NotificationRecord } from '../../../clients/chat';

/** A place where notifications show. */
export interface NotificationTarget {
  /** The kind of place: a text without a colon. */
  panel: string;
  /** Which place of that kind; without it the target stands for all of them. */
  hostId?: string;
}

/**
 * The lookups read these two fields alone, so something that is not yet a whole record can be
 * asked about too.
 */
type Placed = Pick<NotificationRecord, 'origin' | 'tags'>;
/**
 * The shape that `origin.context.composer` is cast to. Nothing checks it at run time, hence the
 * optional fields and the optional chaining where it is read.
 */
type ComposerPlace = { channel?: { cid?: string }; threadId?: string | null };

const TAG_PREFIX = 'target:';
/**
 * `as const` keeps the literal texts, from which the union type below is derived; a new entry here
 * widens that type as well.
 */
const BUILT_IN_PANELS = ['channel', 'thread', 'channel-list', 'thread-list', 'channel-details'] as const;
export type BuiltInNotificationTargetPanel = (typeof BUILT_IN_PANELS)[number];

/** No list shows, places or clears a notification with this tag. */
export const SYSTEM_NOTIFICATION_TAG = 'system';

export const hasSystemNotificationTag = ({ tags }: Pick<NotificationRecord, 'tags'>): boolean =>
  tags?.includes(SYSTEM_NOTIFICATION_TAG) ?? false;

/**
 * A colon would shift the parts of a tag: panel `a:b` would be read back as panel `a` with host
 * `b`. An empty panel would give a tag that parses to nothing.
 */
export const isNotificationTargetPanel = (value: unknown): value is string =>
  typeof value === 'string' && value !== '' && !value.includes(':');

export const isBuiltInNotificationTargetPanel = (value: unknown): value is BuiltInNotificationTargetPanel =>
  BUILT_IN_PANELS.some((panel) => panel === value);

/**
 * The prefix keeps a channel and a thread apart even if their ids are alike. The cid
 * `group:family` becomes `channel:group:family`.
 */
export const getChannelNotificationHostId = (cid: string) => `channel:${cid}`;
export const getThreadNotificationHostId = (threadId: string) => `thread:${threadId}`;

/**
 * Two missing targets are not equal. A target without a host id equals only another one without,
 * so it is no wildcard here.
 */
export const isNotificationTargetEqual = (a?: NotificationTarget, b?: NotificationTarget): boolean =>
  !!a && !!b && a.panel === b.panel && a.hostId === b.hostId;

export const getNotificationTargetTag = (panel: string, hostId?: string): string =>
  hostId ? `${TAG_PREFIX}${panel}:${hostId}` : `${TAG_PREFIX}${panel}`;

export function parseNotificationTargetTag(tag: string): NotificationTarget | undefined {
  if (!tag.startsWith(TAG_PREFIX)) return undefined;
  // Only the first colon after the prefix separates. `target:channel:channel:group:family` gives
  // the panel `channel`, and the rest is joined again to `channel:group:family`.
  const [panel, ...rest] = tag.slice(TAG_PREFIX.length).split(':');
  if (!panel) return undefined;
  const hostId = rest.join(':');
  return hostId ? { hostId, panel } : { panel };
}

/**
 * An unparsable tag becomes an empty array, which `flatMap` leaves out; the others keep their
 * order.
 */
const parseTags = (tags: string[] = []) => tags.flatMap((tag) => parseNotificationTargetTag(tag) ?? []);

export const hasNotificationTargetTag = (tags?: string[]): boolean => parseTags(tags).length > 0;

/**
 * A `Set` keeps the first place of a duplicate, so a tag that was already there moves to the
 * front: `['x']` before `['a', 'x']` gives `['x', 'a']`.
 */
export const prependTags = (first: string[], tags: string[] = []) => [...new Set([...first, ...tags])];

/**
 * Without a panel the caller gets the same array back, not a copy.
 */
export const addNotificationTargetTag = (panel?: string, tags: string[] = [], hostId?: string): string[] =>
  panel ? prependTags([getNotificationTargetTag(panel, hostId)], tags) : tags;

export const addExactNotificationTargetTag = (target: NotificationTarget, tags?: string[]): string[] =>
  addNotificationTargetTag(target.panel, tags, target.hostId);

/** Writes in place: call it before the record is published. */
export function setNotificationTargetTag(
  notification: Pick<NotificationRecord, 'tags'>,
  target: NotificationTarget,
) {
  notification.tags = addExactNotificationTargetTag(target, notification.tags);
}

const getExactTargets = ({ tags }: Placed) => parseTags(tags).filter(({ hostId }) => hostId);

/** The panels of the target tags, else the one that the origin names. */
export function getExplicitNotificationTargetPanels({ origin, tags }: Placed): string[] {
  // Two tags for different hosts of one panel name that panel once.
  const tagged = new Set(parseTags(tags).map(({ panel }) => panel));
  if (tagged.size) return [...tagged];
  const panel = origin.context?.panel;
  return isNotificationTargetPanel(panel) ? [panel] : [];
}

/**
 * The thread is asked first, because a composer in a thread may carry its channel too and would
 * otherwise be placed in the channel.
 */
export function getNotificationTargetFromComposer({ origin }: Placed): NotificationTarget | undefined {
  const composer = origin.context?.composer as ComposerPlace | undefined;
  if (composer?.threadId) return { hostId: getThreadNotificationHostId(composer.threadId), panel: 'thread' };
  const cid = composer?.channel?.cid;
  return cid ? { hostId: getChannelNotificationHostId(cid), panel: 'channel' } : undefined;
}

/**
 * The first exact tag wins, so tag order matters. A tag with a panel alone is passed over here, as
 * it names no single place.
 */
export const getNotificationTarget = (notification: Placed): NotificationTarget | undefined =>
  getExactTargets(notification)[0] ?? getNotificationTargetFromComposer(notification);

export function getNotificationTargetPanels(notification: Placed): string[] {
  const explicit = getExplicitNotificationTargetPanels(notification);
  if (explicit.length) return explicit;
  // No target tag is left at this point, so the answer can only come from the composer.
  const target = getNotificationTarget(notification);
  return target ? [target.panel] : [];
}

export const getNotificationTargetPanel = (notification: Placed): string | undefined =>
  getNotificationTargetPanels(notification)[0];

export const isNotificationForPanel = (notification: Placed, panel: string): boolean =>
  getNotificationTargetPanels(notification).includes(panel);

/** The most exact binding decides: a tag with a host id, else the panels, else the composer that raised it. */
export function isNotificationForTarget(notification: Placed, target: NotificationTarget): boolean {
  const exact = getExactTargets(notification);
  // Tags with a panel alone are ignored from here on; otherwise `target:channel` would open every
  // channel beside the one that is named.
  if (exact.length) return exact.some((bound) => isNotificationTargetEqual(bound, target));
  const panels = getExplicitNotificationTargetPanels(notification);
  // The host id is left out of this comparison: `target:channel` fits each channel.
  if (panels.length) return panels.includes(target.panel);
  return isNotificationTargetEqual(getNotificationTargetFromComposer(notification), target);
}
