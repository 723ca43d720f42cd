import type { DravelChat } from '../DravelChat';
import { publishContent } from '../store/publish';
import type { StateStore, Unsubscribe } from '../store/StateStore';

export interface ComposerConfig {
  /** With `pendingUploadsEnabled` a message may be sent while its uploads still run. */
  attachments: { pendingUploadsEnabled: boolean };
  polls: { enabled: boolean };
  /** Only `enabled: false` makes the box read-only; without a length there is no limit. */
  text: { enabled?: boolean; maxLengthOnSend?: number };
}

/** The service's limits, and over them what the app has configured. */
export function composerConfigOf(client: DravelChat): ComposerConfig {
  const { attachments, polls, text } = client.config.getConfig('messageComposer') ?? {};
  return {
    attachments: { pendingUploadsEnabled: false, ...attachments },
    polls: { enabled: true, ...polls },
    text: { maxLengthOnSend: client.settings.getLatestValue().max_message_length || undefined, ...text },
  };
}

export function followComposerConfig(client: DravelChat, store: StateStore<ComposerConfig>): Unsubscribe {
  const update = () => publishContent(store, composerConfigOf(client));
  const undos = [client.config.state.subscribe(update), client.settings.subscribe(update)];
  update();
  return () => {
    for (const undo of undos) undo();
  };
}
