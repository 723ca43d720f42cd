import {
  type Call,
  CallingState,
  type CallType,
  type DravelVideoClient,
  isInCall,
  isNetworkError,
  type PushNotice,
  RING_MS,
  videoLoggerSystem,
} from '../../../clients/call';
import { appState, type RingAnswer, tray } from '../../../platform';
import type { PushConfig } from '../CallKitConfig';
import { canAddPushWSSubscriptionsRef, pushUnsubscriptionCallbacks } from '../pushSubscriptions';
import {
  acceptedInTray$,
  endRing,
  hasRingEnded,
  leaveToTray,
  ringIsOver,
  showRing,
  takeFromTray,
} from './ringNotices';

const BUTTONS = { accept: 'Accept', decline: 'Decline' };
/** What follows the press is new to the phone, and would sound on the channel of the rings. */
const ANSWERED_CHANNEL = { id: 'vinto_answered_calls', name: 'Answered calls' };
/** A ring waits so long for the service to say that it still stands. */
const CHECK_MS = 3000;
/** How often a phone without a network tries to tell that its user has declined. */
const RETRY_MS = 2000;

const logger = videoLoggerSystem.getLogger('push');

/** The presses that are being acted on, by the cid of the call. */
const answers = new Map<string, Promise<void>>();

function callOf(client: DravelVideoClient, cid: string) {
  const [type, id = ''] = cid.split(':');
  return client.call(type as CallType, id);
}

/** Ends the notification as soon as the socket tells, which is sooner than a push. A shown call does that itself. */
function followRing(call: Call) {
  if (!canAddPushWSSubscriptionsRef.current || hasRingEnded(call.cid)) return;
  const subscription = call.state.callingState$.subscribe((state) => {
    if (state !== CallingState.IDLE && state !== CallingState.RINGING) void endRing(call.cid);
  });
  pushUnsubscriptionCallbacks.set(call.cid, [() => subscription.unsubscribe()]);
}

/** Lasts as long as the ring: a phone may fall asleep, or end an app without a screen, as soon as its task is done. */
async function ring(config: PushConfig, { to, cid, title, body }: PushNotice) {
  const client = await config.createDravelVideoClient();
  if (client?.state.connectedUser?.id !== to) return;
  const call = callOf(client, cid);
  const check = call.get().then(
    () => (call.state.callingState === CallingState.RINGING ? followRing(call) : endRing(cid)),
    // Out of reach now, the service may well be there when the call is accepted. A refusal is final.
    (error) => (isNetworkError(error) ? undefined : endRing(cid)),
  );
  await Promise.race([check, new Promise((resolve) => setTimeout(resolve, CHECK_MS))]);
  if (appState.isActive()) return;
  const { incomingChannel: channel, smallIcon } = config.android;
  await showRing({ cid, title, body, channel, smallIcon, buttons: BUTTONS });
  await ringIsOver(cid);
  await answers.get(cid);
}

/** A push about a call: starts its ring, or ends it. */
export const takeCallPush = (config: PushConfig, notice: PushNotice): Promise<void> =>
  notice.kind === 'ring' ? ring(config, notice) : endRing(notice.cid);

/** Whatever the line, and whatever was last known: the service pays no heed to it once the ring is over. */
function decline(call: Call) {
  const { callingState } = call.state;
  const isAccepted = callingState === CallingState.JOINING || isInCall(callingState);
  if (!isAccepted) void call.leave({ reject: true, reason: 'decline' });
}

/** Leaving waits for nothing, and the system may end the app once this is done. Requests keep their order. */
async function hasHeard(call: Call) {
  const isOutOfReach = () => call.get().then(() => false, isNetworkError);
  const endsAt = Date.now() + RING_MS;
  while ((await isOutOfReach()) && Date.now() < endsAt)
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
}

async function answer(config: PushConfig, { action, cid, title }: RingAnswer) {
  if (action === 'open') return takeFromTray(cid);
  const { smallIcon, notificationTexts } = config.android;
  const body = action === 'accept' ? notificationTexts.accepting : notificationTexts.rejecting;
  leaveToTray(cid);
  // Joined only once the call can be shown: no microphone opens unseen.
  if (action === 'accept') acceptedInTray$.next(cid);
  const [client] = await Promise.all([
    config.createDravelVideoClient(),
    showRing({ cid, title, body, channel: ANSWERED_CHANNEL, smallIcon }),
  ]);
  const call = client && callOf(client, cid);
  if (action === 'accept') await call?.get();
  else if (call) decline(call);
  if (call?.state.callingState !== CallingState.RINGING) await endRing(cid);
  if (call && action === 'decline') await hasHeard(call);
}

export function followTray(config: PushConfig): void {
  tray.onRingAnswer((given) => {
    const { action, cid } = given;
    const done = answer(config, given)
      .catch((error) => logger.info(`Failed to ${action} the call`, error))
      .finally(() => answers.delete(cid));
    answers.set(cid, done);
    return done;
  });
  tray.ringing().then(
    (cids) => leaveToTray(...cids),
    (error) => logger.info('Failed to look for rings', error),
  );
}
