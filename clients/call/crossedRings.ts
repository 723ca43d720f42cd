import type { CallRecord } from '../protocol';
import type { Call } from './Call';
import { CallingState, isInCall } from './state/callingState';

const peopleOf = ({ state }: Call) =>
  state.members
    .map(({ user_id }) => user_id)
    .sort()
    .join();

const ageOf = ({ created_at, cid }: CallRecord) => `${created_at} ${cid}`;

const areCrossed = (own: Call, other: Call) => peopleOf(own) === peopleOf(other);

/** Not known before the service has told of both. */
function givesWayTo(own: Call | undefined, other: Call): boolean {
  const [ownRecord, otherRecord] = [own?.attendance.record, other.attendance.record];
  return Boolean(
    own && ownRecord && otherRecord && areCrossed(own, other) && ageOf(otherRecord) < ageOf(ownRecord),
  );
}

/**
 * Two people who call each other at once would each wait behind their own ring. The later caller hangs up and
 * accepts the earlier call, with microphone and camera as they had them.
 */
export function joinCrossedRings(calls: Call[]): void {
  const own = calls.find(({ attendance }) => attendance.isWaitingForAnswer);
  const isEarlier = (call: Call) =>
    !call.isCreatedByMe && call.state.callingState === CallingState.RINGING && givesWayTo(own, call);
  const other = calls.find(isEarlier);
  if (!own || !other) return;
  for (const device of ['microphone', 'camera'] as const) {
    const choice = own[device].state.optimisticIsMute ? other[device].disable() : other[device].enable();
    choice.catch(() => {});
  }
  void own.leave({ reject: true, reason: 'cancel' });
  // After a failure the ring shows as any other does.
  other.join().catch(() => {});
}

/**
 * An app shows only the first call. A ring that the user asked for while another call was coming in would stand behind
 * that, and open the microphone unseen once it is answered. Of crossed rings the earlier one stays.
 */
export function withdrawHiddenRing(calls: Call[]): void {
  const shown = calls.find(({ ringing }) => ringing);
  const own = calls.find(({ attendance }) => attendance.isWaitingForAnswer);
  if (!own || !shown || shown.isCreatedByMe) return;
  if (!areCrossed(own, shown)) void own.leave({ reject: true, reason: 'cancel' });
}

/**
 * Whoever calls again after their phone has died, perhaps from another one, would not be heard behind the old call. So
 * that is left if nobody else is in reach there.
 */
export function leaveForNewRing(calls: Call[]): void {
  const shown = calls.find(({ ringing }) => ringing);
  if (!shown || !isInCall(shown.state.callingState)) return;
  const { remoteParticipants, values } = shown.state;
  const isDead = remoteParticipants.every(({ sessionId }) => values.lostSessions.includes(sessionId));
  const callsAgain = ({ isCreatedByMe, state }: Call) =>
    !isCreatedByMe &&
    state.callingState === CallingState.RINGING &&
    remoteParticipants.some(({ userId }) => userId === state.createdBy?.id);
  if (isDead && calls.some(callsAgain)) void shown.leave();
}
