import { coverScreens, interruptAudio } from '../../chat';
import { keyboard } from '../../platform';

/** For what covers mounted screens: no keyboard, no voice message playing or being recorded, no reader. Returns the undo. */
export function restScreens(): () => void {
  keyboard.dismiss();
  interruptAudio();
  return coverScreens();
}
