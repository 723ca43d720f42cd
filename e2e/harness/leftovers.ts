import type { Person } from './Person';

const TARGETS = 'window, document, document.body, visualViewport, screen, navigator.mediaDevices';

/** How many listeners the page holds on what outlives its screens. */
export async function countListeners({ page }: Person): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const { result } = await session.send('Runtime.evaluate', {
    expression: `[${TARGETS}].flatMap((target) => Object.values(getEventListeners(target)).flat()).length`,
    includeCommandLineAPI: true,
  });
  await session.detach();
  return result.value;
}

/** Notes every socket that the page opens from now on. */
export function watchSockets({ page }: Person) {
  const sockets = { open: 0, opened: 0 };
  page.on('websocket', (socket) => {
    sockets.open += 1;
    sockets.opened += 1;
    socket.on('close', () => {
      sockets.open -= 1;
    });
  });
  return sockets;
}
