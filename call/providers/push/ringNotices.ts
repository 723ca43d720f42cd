import { BehaviorSubject, filter, firstValueFrom, merge, Subject, timer } from 'rxjs';
import { RING_MS, videoLoggerSystem } from '../../../clients/call';
import { type RingNotice, tray } from '../../../platform';
import { pushUnsubscriptionCallbacks } from '../pushSubscriptions';

const logger = videoLoggerSystem.getLogger('push');

/** The cids of the calls that the app must not ring for: their notification does, or was answered. */
export const leftToTray$ = new BehaviorSubject<readonly string[]>([]);

/** The call that was accepted from its notification, until it is joined. */
export const acceptedInTray$ = new BehaviorSubject<string | undefined>(undefined);

type Ring = Omit<RingNotice, 'endsAfterMs'>;

/** What each ring's notification shows, and when it ends by itself. */
const shown = new Map<string, { ring: Ring; endsAt: number }>();

/** Pushes may overtake each other, and a ring never starts a second time. */
const ended = new Set<string>();
const ended$ = new Subject<string>();

export const hasRingEnded = (cid: string) => ended.has(cid);

export const leaveToTray = (...cids: string[]) => leftToTray$.next([...leftToTray$.value, ...cids]);

/** From here on the app rings for the call by itself, if it does at all. */
export function takeFromTray(cid: string) {
  shown.delete(cid);
  leftToTray$.next(leftToTray$.value.filter((other) => other !== cid));
}

export async function showRing(ring: Ring, endsAt = Date.now() + RING_MS): Promise<void> {
  const { cid, buttons } = ring;
  if (!(await tray.isAllowed()) || ended.has(cid)) return;
  if (buttons) leaveToTray(cid);
  shown.set(cid, { ring, endsAt });
  await tray.showRing({ ...ring, endsAfterMs: endsAt - Date.now() });
  if (ended.has(cid)) await tray.dismissRing(cid);
}

/** A phone plays one ringtone at a time, and does not go back to the one before. */
async function ringOn() {
  const other = [...shown.values()].findLast(({ ring, endsAt }) => ring.buttons && endsAt > Date.now());
  if (other) await showRing(other.ring, other.endsAt);
}

export async function endRing(cid: string): Promise<void> {
  ended.add(cid);
  for (const unsubscribe of pushUnsubscriptionCallbacks.get(cid) ?? []) unsubscribe();
  pushUnsubscriptionCallbacks.delete(cid);
  const wasShown = shown.has(cid);
  takeFromTray(cid);
  await tray.dismissRing(cid).catch((error) => logger.warn('Failed to dismiss the ring', error));
  ended$.next(cid);
  if (wasShown) await ringOn();
}

/** Settles once the ring is answered, over or as old as one can be. */
export async function ringIsOver(cid: string): Promise<void> {
  if (!ended.has(cid)) await firstValueFrom(merge(ended$.pipe(filter((id) => id === cid)), timer(RING_MS)));
}
