// Safari leads a page's `MessageChannel` through the process that it ends while an app rests. Were a message of React's lost
// with that, React would wait for it for ever, and draw little more. It does without a channel where it finds this as it
// loads, so the page takes this first.
const NEXT = 'vinto-next-turn';

if (navigator.vendor.startsWith('Apple')) {
  const waiting: (() => void)[] = [];
  addEventListener('message', ({ data, source }) => {
    if (source === window && data === NEXT) waiting.shift()?.();
  });
  const setImmediate = (work: () => void) => {
    waiting.push(work);
    window.postMessage(NEXT, location.origin);
  };
  Object.assign(globalThis, { setImmediate });
}
