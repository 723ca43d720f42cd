import { BackHandler } from 'react-native';

/** Handlers run newest first, until one answers true and so takes the press. Returns the undo. */
export function onBackPress(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
