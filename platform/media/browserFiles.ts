import { showAlert } from '../alert/alert';
import { isOnHomeScreen } from '../homeScreen';

export async function fetchBlob(url: string, signal?: AbortSignal) {
  const response = await fetch(url, { signal });
  if (!response.ok) throw new Error(`The server answered ${response.status}.`);
  return response.blob();
}

// A browser tells nobody when it has read what it saves.
const SAVING_MS = 60_000;

function save(file: File) {
  const href = URL.createObjectURL(file);
  Object.assign(document.createElement('a'), { download: file.name, href }).click();
  setTimeout(() => URL.revokeObjectURL(href), SAVING_MS);
}

const shareAtPress = (file: File) =>
  showAlert('The file is here', undefined, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Open', onPress: () => navigator.share({ files: [file] }).catch(() => {}) },
  ]);

/** Hands the file to the system's share sheet, or saves it. */
export async function shareFile(file: File) {
  if (!navigator.canShare?.({ files: [file] })) return save(file);
  await navigator.share({ files: [file] }).catch((error: Error) => {
    // A browser refuses once the press is a few seconds old, as it is after a long download.
    if (error.name !== 'NotAllowedError') throw error;
    // An iPhone's home screen app can do nothing else with a file.
    if (isOnHomeScreen()) shareAtPress(file);
    else save(file);
  });
}
