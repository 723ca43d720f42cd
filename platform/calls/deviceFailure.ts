import type { DeviceName } from './types';

const REFUSALS = ['NotAllowedError', 'SecurityError'];
const ABSENCES = ['NotFoundError', 'OverconstrainedError'];

export const deviceOf = ({ video }: MediaStreamConstraints): DeviceName => (video ? 'camera' : 'microphone');

/** Turns the failure to open a device into a sentence that says what to do. `settings`: where it is allowed. */
export function deviceFailure(device: DeviceName, cause: unknown, settings: string): Error {
  const name = (cause as { name?: string } | undefined)?.name ?? '';
  const say = (sentence: string) => new Error(sentence, { cause });
  if (REFUSALS.includes(name))
    return say(`Vinto may not use the ${device}. Allow it in ${settings}, then switch it on again.`);
  if (ABSENCES.includes(name)) return say(`No ${device} was found. Connect one, then switch it on again.`);
  return say(`The ${device} did not start. Close other apps that use it, then switch it on again.`);
}
