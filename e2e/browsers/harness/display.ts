import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { reservePort } from '../../../testing/reservePort';

/** A virtual display of its own, and the environment for a WebKit that keeps all it writes in `home`. */
export async function openDisplay(home: string, size = '1280x1024') {
  // A number that nobody else uses serves as the display's, too.
  const { port, release } = await reservePort();
  const display = spawn('Xvfb', [`:${port}`, '-displayfd', '1', '-screen', '0', `${size}x24`], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  await once(display.stdout, 'data');
  const env = { ...process.env, HOME: home, DISPLAY: `:${port}`, GDK_BACKEND: 'x11', no_proxy: '127.0.0.1' };
  const close = () => {
    display.kill();
    release();
  };
  return { port, env, close };
}
