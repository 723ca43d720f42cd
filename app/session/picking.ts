import { recoverPhoto } from '../../chat';
import {
  type ChatChannel,
  type DravelChat,
  type MessageComposer,
  persist,
  toLocalAttachment,
} from '../../clients/chat';
import { picking } from '../../platform';

/** A phone that is short of memory ends the app behind its camera, so the device knows the chat until that has answered. */
export async function pickFor(
  { attachmentManager, channel }: MessageComposer,
  pick: () => Promise<unknown>,
): Promise<void> {
  const note = JSON.stringify({ chatId: channel.id, since: Date.now() });
  const id = await picking.put(note, []).catch(() => undefined);
  const forget = () => void (id && picking.remove(id));
  const { length } = attachmentManager.attachments;
  // `pick` lasts until the upload has ended, and by then the photo may be in a message that waits.
  const stop = attachmentManager.state.subscribe(
    ({ attachments }) => attachments.length > length && forget(),
  );
  await pick();
  stop();
  forget();
}

async function goOn(client: DravelChat, note: string, open: (channel: ChatChannel) => void) {
  const { chatId, since } = JSON.parse(note);
  const channel = client.channel('messaging', chatId);
  // By the next start, other photos would lie beside the one that was taken for this chat.
  await persist(client, () => channel.ensureLoaded());
  open(channel);
  const shot = await recoverPhoto(since);
  const { attachmentManager } = channel.messageComposer;
  // What was chosen before the camera opened stands before its photo.
  await client.unsentFiles.bringBack(channel.messageComposer);
  if (!shot.cancelled && attachmentManager.isUploadEnabled)
    void attachmentManager.uploadFile(toLocalAttachment(shot));
}

/** Leads whoever was picking something when the app ended back to their chat, with what the camera took. */
export async function goOnPicking(client: DravelChat, open: (channel: ChatChannel) => void): Promise<void> {
  const notes = await picking.claim(client.userId ?? '', []).catch(() => []);
  for (const { id, text } of notes) {
    // Whoever has left the chat meanwhile has nowhere to go on.
    await goOn(client, text, open).catch(() => {});
    await picking.remove(id);
  }
}
