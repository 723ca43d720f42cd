import { type MessageRecord, nsToMs } from '../../clients/protocol';
import type { Caller } from '../circle/ChatTokens';
import { findChannel } from '../messaging/channels/records';
import { findMessage, toMessage } from '../messaging/messages/records';
import { findRead } from '../messaging/reads/records';
import type { Service } from '../messaging/service';
import type { Letter, PushDevice } from './Push';
import { wordMessage } from './wording';

/** The other members, unless they muted the chat, or muted or blocked the sender. Of a thread, those who are in it. */
const IS_TOLD = `person_id IN (
  SELECT user_id FROM members m WHERE cid = @cid AND user_id != @sender AND muted_at IS NULL
    AND NOT EXISTS (SELECT 1 FROM relations WHERE user_id = m.user_id AND target_id = @sender)
    AND (@thread IS NULL OR EXISTS (SELECT 1 FROM reads WHERE cid = @cid AND parent_id = @thread AND user_id = m.user_id))
)`;

const threadOf = ({ parent_id, show_in_channel }: MessageRecord) => (show_in_channel ? undefined : parent_id);

const toldDevices = ({ push }: Service, message: MessageRecord) => {
  const { cid, user_id: sender } = message;
  return push.devicesWhere(IS_TOLD, { cid, sender, thread: threadOf(message) ?? null });
};

/**
 * Of the message as it is now: one that was deleted or read meanwhile is no news. It may also have waited for longer
 * than its reader stayed in the chat, and would carry an edit made after that.
 */
export function writeMessage(service: Service, id: string, { userId, phoneId }: Caller): Letter | undefined {
  const row = findMessage(service, id);
  const channel = row && findChannel(service, row.cid);
  if (!channel || row.deleted_at) return undefined;
  const message = toMessage(service, row);
  if (!toldDevices(service, message).some((device) => device.phoneId === phoneId)) return undefined;
  const read = findRead(service, { cid: row.cid, parent_id: threadOf(message) }, userId);
  if (read && read.position >= row.position) return undefined;
  const [sender = ''] = service.db.column<string>('SELECT name FROM people WHERE id = ?', row.user_id);
  return { ...wordMessage(message, sender, channel), at: Math.round(nsToMs(row.created_at)) };
}

/** Inside the write that stores a new message. Tells the devices that aren't showing the app. */
export function pushMessage(service: Service, message: MessageRecord) {
  const { db, hub, push } = service;
  const { id, cid } = message;
  const devices = toldDevices(service, message);
  if (devices.length === 0) return;

  async function tell(device: PushDevice) {
    if (!(await hub.isShowing(device))) push.send(device, { cid, messageId: id });
  }
  // Encrypting takes a moment for each device, which the answer and the sockets shall not wait for.
  db.afterCommit(() => setImmediate(() => devices.forEach(tell)));
}
