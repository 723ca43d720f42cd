import type { DravelVideoClient } from '../../call';
import { showAlert } from '../../platform';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';

const texts = TEXTS.calls;

const randomCharacter = () => Math.floor(Math.random() * 36).toString(36);
const newCallId = () => `c${Date.now().toString(36)}${Array.from({ length: 8 }, randomCharacter).join('')}`;

/** Until a call rings no overlay covers its button, and a second press would ring a second time. */
const starting = new WeakSet<DravelVideoClient>();

/** Rings the others, or tells the member why not. Never rejects. */
export async function startCall(
  client: DravelVideoClient | undefined,
  myId: string,
  otherIds: string[],
  video: boolean,
): Promise<void> {
  if (!client) return showAlert(texts.notReadyTitle, texts.notReadyText);
  if (otherIds.length === 0 || starting.has(client)) return;
  starting.add(client);
  try {
    await client.call('default', newCallId()).getOrCreate({
      ring: true,
      video,
      data: {
        members: [myId, ...otherIds].map((user_id) => ({ user_id })),
        settings_override: {
          audio: { mic_default_on: true, default_device: video ? 'speaker' : 'earpiece' },
          video: { camera_default_on: video, target_resolution: { width: 1280, height: 720 } },
        },
      },
    });
  } catch (error) {
    showAlert(texts.didNotStart, errorText(error));
  } finally {
    starting.delete(client);
  }
}
