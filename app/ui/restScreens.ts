import { coverScreens, interruptAudio } from '../../chat';
import { keyboard, textBox } from '../../platform';

/** For what covers mounted screens: no keyboard, no voice message playing or being recorded, no reader. Returns the undo. */
export function restScreens(): () => void {
  // With a real one the focus comes back afterwards, and whoever was typing types on.
  if (!textBox.hasHardwareKeyboard()) keyboard.dismiss();
  interruptAudio();
  return coverScreens();
}
