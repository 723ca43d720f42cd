import { Linking } from 'react-native';
import { aim } from './aim/presses';
import { openAddress } from './openAddress';

// Addresses come from other people's messages: any further scheme could run a script or drive another app.
const HARMLESS_SCHEME = /^(https?|mailto|sms|tel):/i;

export const canOpenLink = (url: string) => HARMLESS_SCHEME.test(url);

/** Opens a web, mail, phone or text-message address outside the app; rejects for any other, or when nothing can open it. */
export async function openLink(url: string): Promise<void> {
  if (!canOpenLink(url)) throw new Error('This link cannot be opened.');
  // What opens covers the link, and the second half of a double tap would open it once more.
  aim.renew();
  await openAddress(url);
}

/** Opens the app's page in the phone's settings. Absent in a browser, which has none. */
export const openAppSettings: (() => Promise<void>) | undefined = Linking.openSettings?.bind(Linking);
