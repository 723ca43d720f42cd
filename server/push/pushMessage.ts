import type { MessageRecord } from '../../clients/protocol';
import { findChannel } from '../messaging/channels/records';
import { findMessage, toMessage } from '../messaging/messages/records';
import { findRead } from '../messaging/reads/records';
import type { Service } from '../messaging/service';
import type { Letter, PushDevice } from './Push';
import { wordMessage } from './wording';

const KEEP_SECONDS = 24 * 3600;

/** The other members, unless they muted the chat, or muted or blocked the sender. Of a thread, those who are in it. */
const IS_TOLD = `person_id IN (
  SELECT user_id FROM members m WHERE cid = @cid AND user_id != @sender AND muted_at IS NULL
    AND NOT EXISTS (SELECT 1 FROM relations WHERE user_id = m.user_id AND target_id = @sender)
    AND (@thread IS NULL OR EXISTS (SELECT 1 FROM reads WHERE cid = @cid AND parent_id = @thread AND user_id = m.user_id))
)`;

const threadOf = ({ parent_id, show_in_channel }: MessageRecord) => (show_in_channel ? undefined : parent_id);

/** Of the message as it is now: one that was deleted or read meanwhile is no news. */
function letterOf(service: Service, id: string, userId: string): Letter | undefined {
  const row = findMessage(service, id);
  const channel = row && findChannel(service, row.cid);
  if (!channel || row.deleted_at) return undefined;
  const message = toMessage(service, row);
  const read = findRead(service, { cid: row.cid, parent_id: threadOf(message) }, userId);
  if (read && read.position >= row.position) return undefined;
  const [sender = ''] = service.db.column<string>('SELECT name FROM people WHERE id = ?', row.user_id);
  return { ...wordMessage(message, sender, channel), keepSeconds: KEEP_SECONDS };
}

/** Inside the write that stores a new message. Tells the devices that aren't showing the app. */
export function pushMessage(service: Service, message: MessageRecord) {
  const { db, hub, push } = service;
  const { id, cid, user_id: sender } = message;
  const toldDevices = () => push.devicesWhere(IS_TOLD, { cid, sender, thread: threadOf(message) ?? null });
  const devices = toldDevices();
  if (devices.length === 0) return;

  async function tell(device: PushDevice) {
    if (await hub.isShowing(device)) return;
    // A letter that waits may outlast its reader's place in the chat, and would carry an edit made after that.
    const isStillTold = () => toldDevices().some(({ phoneId }) => phoneId === device.phoneId);
    push.send(device, cid, () => (isStillTold() ? letterOf(service, id, device.userId) : undefined));
  }
  // Encrypting takes a moment for each device, which the answer and the sockets shall not wait for.
  db.afterCommit(() => setImmediate(() => devices.forEach(tell)));
}
