import { appState } from '../appState';
import { workers } from './serviceWorker';

/** Whoever opens the app much later does not come from that notification. */
const LASTING_MS = 2 * 60_000;
/** An iPhone may bring the app to the front before its worker has heard of the press. */
const LOOKS_MS = [0, 300, 1000, 3000];

type Take = (press: { cid: string; title: string }) => void;

async function look(action: string, take: Take) {
  const presses = await caches.open('vinto-presses');
  const left = await presses.match(`/${action}`);
  // Of several windows one takes it.
  if (!left || !(await presses.delete(`/${action}`))) return;
  const { at, ...press } = await left.json();
  if (Date.now() - at < LASTING_MS) take(press);
}

/**
 * Takes the presses on this button of a notification, or "read" for those on a message. `public/sw.js` leaves them, and
 * tells of them if it can. It may be older or newer than the page: the message alone has to do.
 */
export function onPress(action: string, take: Take) {
  const container = workers();
  if (!container) return;
  const lookNow = () => void look(action, take).catch(() => {});
  const lookOften = () => {
    for (const ms of LOOKS_MS) setTimeout(lookNow, ms);
  };
  lookOften();
  appState.onActive(lookOften);
  container.addEventListener('message', ({ data }) => {
    if (data.action !== action) return;
    void look(action, () => {}).catch(() => {});
    take(data);
  });
}
