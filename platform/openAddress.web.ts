import { Linking } from 'react-native';
import { showAlert } from './alert/alert';
import { isOnHomeScreen } from './homeScreen';
import { fetchBlob, shareFile } from './media/browserFiles';

const FILES = `${location.origin}/files/`;
const PATIENCE_MS = 1000;
const ADVICE = 'Check your internet and try again. It may also have been deleted.';

let isLoading = false;

async function load(url: string, name: string) {
  const [ended, cancelled] = [new AbortController(), new AbortController()];
  const cancel = { text: 'Cancel', style: 'cancel', onPress: () => cancelled.abort() } as const;
  const showProgress = () => showAlert('Loading…', name, [cancel], { signal: ended.signal });
  const timer = setTimeout(showProgress, PATIENCE_MS);
  isLoading = true;
  try {
    return await fetchBlob(url, cancelled.signal);
  } catch (error) {
    // A browser would say so on the page that it opens.
    if (!cancelled.signal.aborted) showAlert('The file could not be loaded.', ADVICE);
    throw error;
  } finally {
    isLoading = false;
    clearTimeout(timer);
    ended.abort();
  }
}

/** On an iPhone's home screen a file of the server would cover the app, with no way back. */
async function openInShareSheet(url: string) {
  if (isLoading) return;
  const [name = ''] = new URL(url).pathname.split('/').slice(-1).map(decodeURIComponent);
  const blob = await load(url, name);
  await shareFile(new File([blob], name, { type: blob.type }));
}

export const openAddress = (url: string): Promise<void> =>
  isOnHomeScreen() && url.startsWith(FILES) ? openInShareSheet(url) : Linking.openURL(url);
