import {
  type AttachmentManager,
  type DravelChat,
  type LocalAttachment,
  type MessageComposer,
  OutgoingTasks,
  type PendingTask,
} from '../../../clients/chat';
import type { AudioRecorderState } from './AudioRecorderManager';
import { toRecorderState, toVoiceAttachment } from './voiceAttachment';

const TYPE = 'voice-recording';

interface Shelf {
  /** What earlier runs of the app left behind, until its chat is opened. */
  left: PendingTask[];
  tasks: OutgoingTasks;
}

const shelves = new WeakMap<DravelChat, Shelf>();

/** Absent where the app has given its client no place for recordings. */
function shelfOf(client: DravelChat): Shelf | undefined {
  const storage = client.config.getConfig('client')?.recordingStorage;
  if (!storage) return undefined;
  const shelf = shelves.get(client) ?? { left: [], tasks: new OutgoingTasks(storage) };
  shelves.set(client, shelf);
  return shelf;
}

/** Nothing is lost any more once it is uploaded, and nothing is wanted any more once it is sent or taken out. */
function onceSafe({ state }: AttachmentManager, { localMetadata }: LocalAttachment, act: () => void) {
  const stop = state.subscribe(({ attachments }) => {
    const held = attachments.find((each) => each.localMetadata.id === localMetadata.id);
    if (held && held.localMetadata.uploadState !== 'finished') return;
    stop();
    act();
  });
}

/** What was said in one chat and is not sent yet, on the device: a browser drops a page just when one leaves it. */
export class KeptRecording {
  private id: Promise<number | undefined> = Promise.resolve(undefined);

  constructor(private readonly composer: MessageComposer) {}

  /** What the app's last run left in this chat. It stays there when something else is in its way by then. */
  async find(isWanted: () => boolean): Promise<AudioRecorderState | undefined> {
    const { channel, client, threadId } = this.composer;
    const shelf = shelfOf(client);
    if (!shelf || !client.userId) return undefined;
    shelf.left.push(...(await shelf.tasks.claim(client.userId).catch(() => [])));
    const isHere = (task: PendingTask) => task.channelId === channel.id && task.threadId === threadId;
    const found = isWanted() && shelf.left.find(isHere);
    if (!found) return undefined;
    shelf.left.splice(shelf.left.indexOf(found), 1);
    this.id = Promise.resolve(found.id);
    const { localMessage } = found.payload as { localMessage: { attachments: [LocalAttachment] } };
    return toRecorderState(localMessage.attachments[0]);
  }

  keep(recorded: AudioRecorderState): void {
    const { channel, client, threadId } = this.composer;
    const payload = { localMessage: { attachments: [toVoiceAttachment(recorded)] } };
    const shelf = channel.id ? shelfOf(client) : undefined;
    if (shelf) this.id = shelf.tasks.add({ channelId: channel.id, payload, threadId, type: TYPE });
  }

  /** The next recording takes its place. What it became, if anything, is kept until it is safe. */
  handOver(attachment?: LocalAttachment): void {
    const { attachmentManager, client } = this.composer;
    const { id } = this;
    this.id = Promise.resolve(undefined);
    const forget = async () => {
      // Safari takes its files from a page that has rested. Then the message can have the file only from here.
      await client.outbox.whenWritten();
      const known = await id;
      if (known) await shelfOf(client)?.tasks.remove(known);
    };
    if (attachment) onceSafe(attachmentManager, attachment, forget);
    else void forget();
  }
}
