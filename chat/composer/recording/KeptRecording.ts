import type { MessageComposer } from '../../../clients/chat';
import type { AudioRecorderState } from './AudioRecorderManager';
import { toRecorderState, toVoiceAttachment } from './voiceAttachment';

const ORIGIN = 'voice-recording';

/** What was said in one chat and is not sent yet, on the device: a browser drops a page just when one leaves it. */
export class KeptRecording {
  constructor(private readonly composer: MessageComposer) {}

  /** What the app's last run left in this chat. It stays there when something else is in its way by then. */
  async find(isWanted: () => boolean): Promise<AudioRecorderState | undefined> {
    const { unsentFiles } = this.composer.client;
    // The controls would hide the photos that come back after them.
    await unsentFiles.bringBack(this.composer);
    const found = isWanted() && unsentFiles.take(this.composer, ORIGIN);
    return found ? toRecorderState(found) : undefined;
  }

  keep(recorded: AudioRecorderState): void {
    this.composer.client.unsentFiles.keep(this.composer, toVoiceAttachment(recorded), ORIGIN);
  }

  forget({ id }: AudioRecorderState): void {
    if (id) void this.composer.client.unsentFiles.forget(id);
  }
}
