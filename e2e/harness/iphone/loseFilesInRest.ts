declare global {
  interface Window {
    rest: () => void;
  }
}

/**
 * In the page: from `rest` on it has neither its databases nor the files that it was given since. An iPhone ends the process
 * behind both while an app rests.
 */
export function loseFilesInRest() {
  const addresses: string[] = [];
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (file) => {
    const address = createObjectURL(file);
    addresses.push(address);
    return address;
  };
  window.rest = () => {
    addresses.forEach(revokeObjectURL);
    indexedDB.open = () => {
      const request = { error: new DOMException('Connection lost', 'UnknownError') } as IDBOpenDBRequest;
      queueMicrotask(() => request.onerror?.(new Event('error')));
      return request;
    };
  };
}
