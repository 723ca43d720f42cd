import type { CallUser, DravelVideoClient } from '../../call';
import { showAlert } from '../../platform';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';
import { videoClientInAMoment } from './videoClient';

const texts = TEXTS.calls;

const randomCharacter = () => Math.floor(Math.random() * 36).toString(36);
const newCallId = () => `c${Date.now().toString(36)}${Array.from({ length: 8 }, randomCharacter).join('')}`;

/** Of several that wait for the call kit, only the last counts. */
let presses = 0;

/** Rings the others, or tells the member why not. Never rejects. */
export async function startCall(
  held: DravelVideoClient | undefined,
  myId: string,
  others: CallUser[],
  video: boolean,
): Promise<void> {
  const press = ++presses;
  const client = held ?? (await videoClientInAMoment());
  if (press !== presses) return;
  if (!client) return showAlert(texts.notReadyTitle, texts.notReadyText);
  // From the press on a ring covers its button, but the second press of a double tap can be quicker than the screen.
  if (others.length === 0 || client.state.calls.some(({ ringing }) => ringing)) return;
  const memberIds = [myId, ...others.map(({ id }) => id)];
  try {
    await client.call('default', newCallId()).getOrCreate({
      ring: true,
      video,
      data: {
        members: memberIds.map((user_id) => ({ user_id })),
        settings_override: {
          audio: { mic_default_on: true, default_device: video ? 'speaker' : 'earpiece' },
          video: { camera_default_on: video, target_resolution: { width: 1280, height: 720 } },
        },
      },
      people: others,
    });
  } catch (error) {
    showAlert(texts.didNotStart, errorText(error));
  }
}
