import { BackHandler } from 'react-native';
import { aim } from './aim/presses';

/** Handlers run newest first, until one answers true and so takes the press. Returns the undo. */
export function onBackPress(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    // Whoever went back in between has aimed anew.
    aim.forget();
    return handler();
  });
  return () => subscription.remove();
}
