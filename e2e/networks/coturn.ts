/*
 * Runs a coturn server for a test. The port is reserved before the start and given back by `stop`,
 * and the promise resolves only when the relay accepts connections.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { connect } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { randomText } from '../../server/core/secrets';
import { reservePort } from '../../testing/reservePort';

export const HAS_COTURN = !spawnSync('turnserver', ['--version']).error;

async function isListening(port: number, ip: string) {
  const socket = connect(port, ip);
  // `once` rejects if the socket reports an error first, so a refused connection becomes undefined
  // instead of a throw.
  const opened = await once(socket, 'connect').catch(() => undefined);
  socket.destroy();
  return opened !== undefined;
}

/** It relays to its own address only. Gives the settings that put it in the place of Vinto's relay. */
export async function startCoturn(ip: string) {
  const { port, release } = await reservePort(ip);
  // A secret that began with a hyphen could be read as another flag.
  const secret = randomText(12).replaceAll('-', '_');
  const flags = `-n -L ${ip} -E ${ip} -p ${port} -r vinto --use-auth-secret --static-auth-secret ${secret}
    --no-tls --no-dtls --no-cli --no-tcp-relay -l stdout --pidfile= --userdb=:memory:
    --allow-loopback-peers --denied-peer-ip 0.0.0.0-255.255.255.255 --allowed-peer-ip ${ip}`;
  const child = spawn('turnserver', flags.split(/\s+/), { stdio: 'ignore' });
  while (!(await isListening(port, ip))) {
    // Without this look at the exit code, a relay that ended early would be waited for without
    // end.
    if (child.exitCode !== null) throw new Error('coturn did not start.');
    await sleep(50);
  }
  const urls = ['udp', 'tcp'].map((by) => `turn:${ip}:${port}?transport=${by}`);
  return {
    env: { VINTO_TURN_URLS: urls.join(), VINTO_TURN_SECRET: secret },
    stop() {
      child.kill('SIGKILL');
      release();
    },
  };
}
