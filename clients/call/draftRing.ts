/*
 * Builds a call record on the phone, with the caller and each member entered once, everybody but
 * the caller ringing, and no seat taken yet.
 */
import {
  type CallRecord,
  type CallUser,
  callSettingsOf,
  firstCapabilities,
  type NewCallData,
} from '../protocol';
import type { Call } from './Call';

/** The record of the user's own ring, as the service will make it. */
export function draftRing(
  { cid, type, host: { userId } }: Call,
  { members = [], settings_override }: NewCallData,
  people: CallUser[] = [],
): CallRecord {
  // Somebody who is not among people is entered with the id alone.
  const userOf = (id: string) => people.find((each) => each.id === id) ?? { id };
  // Caller a with members b and a gives a, b.
  const ids = new Set([userId, ...members.map(({ user_id }) => user_id)]);
  return {
    cid,
    created_by: userOf(userId),
    created_at: new Date().toISOString(),
    is_rung: true,
    settings: callSettingsOf(type, settings_override),
    members: [...ids].map((id) => ({
      user: userOf(id),
      capabilities: firstCapabilities(type, id === userId),
      ring: id === userId ? undefined : 'ringing',
    })),
    seats: [],
  };
}
