/*
 * A send first looks for an earlier one with the same id, then checks the right to write, then
 * lets a command answer, and only otherwise stores the message and pushes it. The client picks the
 * id, which is what makes repeating a request harmless.
 */
import { type MessageRecord, nsToMs, type RequestOf } from '../../../clients/protocol';
import { SECOND } from '../../core/clock';
import { Refused } from '../../core/errors';
import { pushMessage } from '../../push/pushMessage';
import { type ChannelRow, membershipIn, requireChannel, requireMayWrite } from '../channels/records';
import { reopen } from '../channels/store';
import { attachPoll } from '../polls/store';
import type { Service } from '../service';
import { requireRoomFor } from '../storedBytes';
import { joinThread } from '../threads';
import { runCommand } from './commands';
import { writtenBody } from './content';
import { findMessage, findMessageIn, requireThread, toMessageFor } from './records';
import { insertMessage } from './store';

type Request = RequestOf<'sendMessage'>;

/** A send whose answer was lost comes again, and must neither double its message nor bring a removed one back. */
function alreadySent(service: Service, { id, cid }: Request, userId: string) {
  // Searched across all channels, because an id taken elsewhere must lead to the 409 below. For a
  // true repeat the stored message is returned, even if the new content differs.
  const row = findMessage(service, id);
  if (!row) {
    if (!service.db.get('SELECT 1 FROM removed_messages WHERE id = ?', id)) return undefined;
    throw new Refused(410, 'That message was sent before and is gone by now.');
  }
  requireChannel(service, cid, userId);
  if (row.user_id !== userId || row.cid !== cid) throw new Refused(409, 'Another message has that id.');
  return toMessageFor(service, row, userId);
}

function passSlowMode(service: Service, { cid, cooldown }: ChannelRow, userId: string) {
  if (!cooldown) return;
  const now = service.clock.now();
  // With a cooldown of 10 s, a last send at 100 s and now 104.2 s, 5.8 s remain and are reported
  // as 6. Someone who never sent counts from 0 and passes.
  const wait = (membershipIn(service, cid, userId).last_sent_at ?? 0) + cooldown * SECOND - now;
  if (wait > 0) throw new Refused(429, `Slow mode is on. Try again in ${Math.ceil(nsToMs(wait) / 1000)} s.`);
  // Reached only by a send that passes, so refused tries don't lengthen the wait. Without a
  // cooldown nothing is recorded here.
  service.db.run('UPDATE members SET last_sent_at = ? WHERE cid = ? AND user_id = ?', now, cid, userId);
}

function store(service: Service, channel: ChannelRow, { id, cid, content }: Request, userId: string) {
  const body = writtenBody(service, cid, content);
  // A wrong parent is refused here, before `passSlowMode` records a send and starts the wait.
  const parent = content.parent_id ? requireThread(service, content.parent_id, userId, cid) : undefined;
  requireRoomFor(service, userId);
  passSlowMode(service, channel, userId);
  reopen(service, channel, userId);
  if (parent) {
    joinThread(service, parent, userId);
    // False turns into undefined, which JSON leaves out. Outside a thread the field isn't set
    // here.
    body.show_in_channel = content.show_in_channel || undefined;
  }
  if (content.poll_id) {
    attachPoll(service, content.poll_id, { id, cid, user_id: userId });
    body.poll_id = content.poll_id;
  }
  // The quoted message may have gone while the answer was typed, which is no reason to lose the answer.
  const quoted_message_id = findMessageIn(service, cid, content.quoted_message_id)?.id ?? null;
  const message = insertMessage(
    service,
    { id, cid, user_id: userId, parent_id: parent?.id ?? null, quoted_message_id },
    body,
  );
  pushMessage(service, message);
  return message;
}

export function sendMessage(service: Service, request: Request, userId: string): MessageRecord {
  // This precedes the right to write and slow mode, so a repeat still gets its answer when the
  // user may no longer write or would have to wait.
  const sent = alreadySent(service, request, userId);
  if (sent) return sent;
  const channel = requireMayWrite(service, request.cid, userId);
  // An answer from the command ends the send: `store` is skipped, and with it slow mode, the
  // insert and the push.
  return runCommand(service, request, userId) ?? store(service, channel, request, userId);
}
