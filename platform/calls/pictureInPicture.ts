import ExpoPip from 'expo-pip';
import { BackHandler } from 'react-native';
import type { PictureInPicture } from './types';

const isActive = () => ExpoPip.isInPipMode() === true;

/** The phone enters it by itself from Android 12 on. */
export const pictureInPicture: PictureInPicture = {
  isActive,
  onChange(listener) {
    const subscription = ExpoPip.addEventListener('onPipModeChange', (event) => listener(event.isInPipMode));
    return () => subscription.remove();
  },
  allowAutoEnter: (autoEnterEnabled) =>
    ExpoPip.setPictureInPictureParams({ autoEnterEnabled, width: 9, height: 16 }),
  // Android has no operation for it. Sending the app to the back closes its small window.
  exit() {
    if (isActive()) BackHandler.exitApp();
  },
};
