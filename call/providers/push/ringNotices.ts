import { BehaviorSubject, filter, firstValueFrom, merge, Subject, timer } from 'rxjs';
import { RING_MS, videoLoggerSystem } from '../../../clients/call';
import { keepAlive, type RingNotice, tray } from '../../../platform';
import { pushUnsubscriptionCallbacks } from '../pushSubscriptions';

const logger = videoLoggerSystem.getLogger('push');

/** The cids of the calls that the app must not ring for: their notification does, or was answered. */
export const leftToTray$ = new BehaviorSubject<readonly string[]>([]);

/** The call that was accepted from its notification, until it is joined. */
export const acceptedInTray$ = new BehaviorSubject<string | undefined>(undefined);

/** Pushes may overtake each other, and a ring never starts a second time. */
const ended = new Set<string>();
const ended$ = new Subject<string>();

export const hasRingEnded = (cid: string) => ended.has(cid);

export const leaveToTray = (...cids: string[]) => leftToTray$.next([...leftToTray$.value, ...cids]);

/** From here on the app rings for the call by itself, if it does at all. */
export const takeFromTray = (cid: string) =>
  leftToTray$.next(leftToTray$.value.filter((other) => other !== cid));

export async function showRing(notice: Omit<RingNotice, 'endsAfterMs'>): Promise<void> {
  const { cid, buttons } = notice;
  if (!(await keepAlive.mayNotify()) || ended.has(cid)) return;
  if (buttons) leaveToTray(cid);
  await tray.showRing({ ...notice, endsAfterMs: RING_MS });
  if (ended.has(cid)) await tray.dismissRing(cid);
}

export async function endRing(cid: string): Promise<void> {
  ended.add(cid);
  for (const unsubscribe of pushUnsubscriptionCallbacks.get(cid) ?? []) unsubscribe();
  pushUnsubscriptionCallbacks.delete(cid);
  takeFromTray(cid);
  await tray.dismissRing(cid).catch((error) => logger.warn('Failed to dismiss the ring', error));
  ended$.next(cid);
}

/** Settles once the ring is answered, over or as old as one can be. */
export async function ringIsOver(cid: string): Promise<void> {
  if (!ended.has(cid)) await firstValueFrom(merge(ended$.pipe(filter((id) => id === cid)), timer(RING_MS)));
}
