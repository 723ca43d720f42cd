import { Keyboard } from 'react-native';

const follow = (event: 'keyboardDidShow' | 'keyboardDidHide') => (listener: () => void) => {
  const subscription = Keyboard.addListener(event, () => listener());
  return () => subscription.remove();
};

/** The on-screen keyboard. Each subscription returns its undo. */
export const keyboard = {
  isVisible: () => Keyboard.isVisible(),
  dismiss: () => Keyboard.dismiss(),
  onDidShow: follow('keyboardDidShow'),
  onDidHide: follow('keyboardDidHide'),
  /** Keeps a browser's whole page above it. On a phone the views make room themselves. Returns the undo. */
  keepPageAbove: (): (() => void) => () => {},
};
