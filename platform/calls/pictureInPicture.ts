import ExpoPip from 'expo-pip';
import { BackHandler, Dimensions } from 'react-native';
import type { PictureInPicture } from './types';

const isActive = () => ExpoPip.isInPipMode() === true;

/** The phone enters it by itself from Android 12 on. */
export const pictureInPicture: PictureInPicture = {
  isActive,
  onChange(listener) {
    const subscriptions = [
      ExpoPip.addEventListener('onPipModeChange', (event) => listener(event.isInPipMode)),
      // The library tells nothing of a screen that came after it, as when a push has started the app.
      Dimensions.addEventListener('change', () => listener(isActive())),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  },
  allowAutoEnter: (autoEnterEnabled) =>
    ExpoPip.setPictureInPictureParams({ autoEnterEnabled, width: 9, height: 16 }),
  // Android has no operation for it. Sending the app to the back closes its small window.
  exit() {
    if (isActive()) BackHandler.exitApp();
  },
};
