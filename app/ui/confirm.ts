import { showAlert } from '../../platform';
import { TEXTS } from '../texts';

interface Question {
  title: string;
  message: string;
  /** The text of the destructive button. */
  action: string;
  onConfirm: () => unknown;
}

/** Asks in the system alert before something that cannot be undone. */
export function confirm({ title, message, action, onConfirm }: Question) {
  showAlert(title, message, [
    { text: TEXTS.cancel, style: 'cancel' },
    { text: action, style: 'destructive', onPress: () => onConfirm() },
  ]);
}
