export function followNetwork(report: (online: boolean) => void): () => void {
  // When one network soon follows another, a busy page hears of both changes after the second.
  const tell = ({ type }: Event) => report(type === 'online');
  window.addEventListener('online', tell);
  window.addEventListener('offline', tell);
  report(navigator.onLine);
  return () => {
    window.removeEventListener('online', tell);
    window.removeEventListener('offline', tell);
  };
}

/** Only browsers on Android name the kind of their network. */
export function onNetworkSwitch(tell: () => void): () => void {
  const { connection } = navigator as { connection?: EventTarget & { type?: string } };
  let last = connection?.type;
  const compare = () => {
    const before = last;
    last = connection?.type;
    if (before !== last && ![before, last].includes('none')) tell();
  };
  connection?.addEventListener('change', compare);
  return () => connection?.removeEventListener('change', compare);
}
