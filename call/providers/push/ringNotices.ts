import { BehaviorSubject } from 'rxjs';
import { RING_MS, videoLoggerSystem } from '../../../clients/call';
import { keepAlive, type RingNotice, tray } from '../../../platform';
import { pushUnsubscriptionCallbacks } from '../pushSubscriptions';

const logger = videoLoggerSystem.getLogger('push');

/** The cids of the calls whose notification does the ringing. The app's own tone would sound over it. */
export const ringingInTray$ = new BehaviorSubject<readonly string[]>([]);

/** The call that was accepted from its notification, until it is joined. */
export const acceptedInTray$ = new BehaviorSubject<string | undefined>(undefined);

/** Pushes may overtake each other, and a ring never starts a second time. */
const ended = new Set<string>();

export const hasRingEnded = (cid: string) => ended.has(cid);

export async function showRing(notice: Omit<RingNotice, 'endsAfterMs'>): Promise<void> {
  const { cid, buttons } = notice;
  if (!(await keepAlive.mayNotify()) || ended.has(cid)) return;
  if (buttons) ringingInTray$.next([...ringingInTray$.value, cid]);
  // Only a new notification is sure to stop the sound of the one before.
  else await tray.dismissRing(cid);
  await tray.showRing({ ...notice, endsAfterMs: RING_MS });
  if (ended.has(cid)) await tray.dismissRing(cid);
}

export async function endRing(cid: string): Promise<void> {
  ended.add(cid);
  for (const unsubscribe of pushUnsubscriptionCallbacks.get(cid) ?? []) unsubscribe();
  pushUnsubscriptionCallbacks.delete(cid);
  ringingInTray$.next(ringingInTray$.value.filter((other) => other !== cid));
  await tray.dismissRing(cid).catch((error) => logger.warn('Failed to dismiss the ring', error));
}
