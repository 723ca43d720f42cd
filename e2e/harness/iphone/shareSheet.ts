declare global {
  interface Window {
    /** The names of the files that the share sheet was given. */
    shared: string[];
  }
}

/** In the page: an iPhone shows its share sheet only for a press of the last five seconds. */
export function addShareSheet() {
  window.shared = [];
  let pressedAt = 0;
  const notePress = () => {
    pressedAt = Date.now();
  };
  addEventListener('click', notePress, true);
  navigator.canShare = () => true;
  navigator.share = async ({ files = [] } = {}) => {
    if (Date.now() - pressedAt > 5000) throw new DOMException('The press is too old.', 'NotAllowedError');
    window.shared.push(...files.map(({ name }) => name));
  };
}
