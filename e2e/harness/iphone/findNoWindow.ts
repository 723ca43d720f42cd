/** In the service worker: an iPhone's finds no app that rests in the background, and can only bring it to the front. */
export function findNoWindow() {
  const clients = { matchAll: async () => [], openWindow: async () => null };
  Object.assign(Object.getPrototypeOf((self as unknown as { clients: object }).clients), clients);
}
