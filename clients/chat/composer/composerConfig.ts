import type { DravelChat } from '../DravelChat';
import { publishContent } from '../store/publish';
import { StateStore, type Unsubscribe } from '../store/StateStore';

export interface ComposerConfig {
  /** With `pendingUploadsEnabled` a message may be sent while its uploads still run. */
  attachments: { pendingUploadsEnabled: boolean };
  polls: { enabled: boolean };
  /** Only `enabled: false` makes the box read-only; without a length there is no limit. */
  text: { enabled?: boolean; maxLengthOnSend?: number };
}

/** The service's limits, and over them what the app has configured. */
function configOf(client: DravelChat): ComposerConfig {
  const { attachments, polls, text } = client.config.getConfig('messageComposer') ?? {};
  return {
    attachments: { pendingUploadsEnabled: false, ...attachments },
    polls: { enabled: true, ...polls },
    text: { maxLengthOnSend: client.settings.getLatestValue().max_message_length || undefined, ...text },
  };
}

function withChanges<Section extends object>(held: Section, before: Section, now: Section): Section {
  const changes = Object.entries(now).filter(([field, value]) => value !== before[field as keyof Section]);
  return { ...held, ...Object.fromEntries(changes) };
}

/** The settings of one composer. What an app has set on it alone stays until the same field changes for all. */
export function createComposerConfig(client: DravelChat) {
  let configured = configOf(client);
  const store = new StateStore(configured);

  function update(): void {
    const before = configured;
    const held = store.getLatestValue();
    configured = configOf(client);
    publishContent(store, {
      attachments: withChanges(held.attachments, before.attachments, configured.attachments),
      polls: withChanges(held.polls, before.polls, configured.polls),
      text: withChanges(held.text, before.text, configured.text),
    });
  }

  function follow(): Unsubscribe {
    const undos = [client.config.state.subscribe(update), client.settings.subscribe(update)];
    update();
    return () => {
      for (const undo of undos) undo();
    };
  }
  return { store, follow };
}
