import type { CallRecord } from '../protocol';
import type { Call } from './Call';
import { CallingState } from './state/callingState';

const peopleOf = ({ members }: CallRecord) =>
  members
    .map(({ user }) => user.id)
    .sort()
    .join();

const ageOf = ({ created_at, cid }: CallRecord) => `${created_at} ${cid}`;

const areCrossed = (own?: CallRecord, other?: CallRecord) =>
  Boolean(own && other && peopleOf(own) === peopleOf(other));

function givesWayTo(own?: CallRecord, other?: CallRecord): boolean {
  return Boolean(own && other && areCrossed(own, other) && ageOf(other) < ageOf(own));
}

/**
 * Two people who call each other at once would each wait behind their own ring. The later caller hangs up and
 * accepts the earlier call, with microphone and camera as they had them.
 */
export function joinCrossedRings(calls: Call[]): void {
  const own = calls.find(({ attendance }) => attendance.isWaitingForAnswer);
  const other = calls.find(
    ({ attendance, state, isCreatedByMe }) =>
      !isCreatedByMe &&
      state.callingState === CallingState.RINGING &&
      givesWayTo(own?.attendance.record, attendance.record),
  );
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
  if (!areCrossed(own.attendance.record, shown.attendance.record))
    void own.leave({ reject: true, reason: 'cancel' });
}
