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

/** Leaves alone whatever differs from the earlier defaults. */
function withDefaults<Section extends object>(held: Section, before: Section, now: Section): Section {
  const followed = Object.entries(now).filter(([name]) => {
    const field = name as keyof Section;
    return held[field] === before[field];
  });
  return { ...held, ...Object.fromEntries(followed) };
}

/** The settings of one composer. What an app has set on it alone stays. */
export function createComposerConfig(client: DravelChat) {
  let defaults = configOf(client);
  const store = new StateStore(defaults);

  function update(): void {
    const before = defaults;
    const held = store.getLatestValue();
    defaults = configOf(client);
    publishContent(store, {
      attachments: withDefaults(held.attachments, before.attachments, defaults.attachments),
      polls: withDefaults(held.polls, before.polls, defaults.polls),
      text: withDefaults(held.text, before.text, defaults.text),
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
