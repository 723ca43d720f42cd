import { readFileSync } from 'node:fs';
import { WebSocket } from 'ws';
import { BUILT_FOR } from '../../../scripts/buildAndroid.mjs';
import type { App } from '../harness/App';
import type { Device } from '../harness/Device';
import type { Members } from '../harness/runtime';
import { Emitter } from './Emitter';
import type { StandIn } from './standIns';

interface FormPart {
  headers: [string, string][];
  uri?: string;
  string?: string;
}

/** Where an address of the app leads here. Any but its server's is a fault. */
export function reroute({ device, loop }: App, address: string) {
  const url = new URL(address);
  if (url.host !== new URL(BUILT_FOR).host)
    loop.fail(`The app asked for ${address}, which is not its server.`);
  url.host = `127.0.0.1:${device.line.port}`;
  return url;
}

export const hasInternet = ({ network }: Device) => network === 'internet' || network === 'mobile';

export const networkState = (device: Device) => ({
  type: { internet: 'wifi', mobile: 'cellular', 'home only': 'wifi', none: 'none' }[device.network],
  isConnected: device.network !== 'none',
  isInternetReachable: hasInternet(device),
  details: {},
});

function multipart(parts: FormPart[]) {
  const chunks = parts.flatMap(({ headers, uri, string }) => [
    `--edge\r\n${headers.map((header) => `${header.join(': ')}\r\n`).join('')}\r\n`,
    string ?? new Uint8Array(readFileSync(new URL(uri!))),
    '\r\n',
  ]);
  return new Blob([...chunks, '--edge--\r\n'], { type: 'multipart/form-data; boundary=edge' });
}

/** Behind `XMLHttpRequest`. */
const requests = (app: App): Members => ({
  async sendRequest(method, url, id, headers, { formData, string }) {
    try {
      const body = formData ? multipart(formData) : string;
      const answer = await fetch(reroute(app, url), { method, headers, body, signal: app.ended });
      if (formData) app.emit('didSendNetworkData', [id, body.size, body.size]);
      app.emit('didReceiveNetworkResponse', [id, answer.status, Object.fromEntries(answer.headers), url]);
      app.emit('didReceiveNetworkData', [id, await answer.text()]);
      app.emit('didCompleteNetworkResponse', [id, null]);
    } catch (error) {
      app.emit('didCompleteNetworkResponse', [id, (error as Error).message, false]);
    }
  },
});

function sockets(app: App): Members {
  const open = new Map<number, WebSocket>();
  app.ended.addEventListener('abort', () => {
    for (const socket of open.values()) socket.terminate();
  });
  return {
    connect(url, _protocols, _options, id) {
      const socket = new WebSocket(reroute(app, url), { origin: BUILT_FOR, autoPong: false })
        .on('ping', (data) => app.device.power.run(() => socket.pong(data)))
        .on('open', () => app.emit('websocketOpen', { id, protocol: '' }))
        .on('message', (data) => app.emit('websocketMessage', { id, type: 'text', data: String(data) }))
        .on('error', ({ message }) => app.emit('websocketFailed', { id, message }))
        .on('close', (code, reason) => app.emit('websocketClosed', { id, code, reason: String(reason) }));
      open.set(id, socket);
    },
    send: (text, id) => open.get(id)?.send(text),
    close: (code, reason, id) => open.get(id)?.close(code, reason),
  };
}

/** Behind `fetch`. */
function fetching(app: App): Members {
  class NativeResponse extends Emitter {
    answer!: Response;
    get status() {
      return this.answer.status;
    }
    get _rawHeaders() {
      return [...this.answer.headers];
    }
    text() {
      return this.answer.text();
    }
  }
  class NativeRequest extends Emitter {
    private readonly cancelling = new AbortController();
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(url: string, { method, headers }: RequestInit, body?: BodyInit) {
      const { signal } = this.cancelling;
      this.response.answer = await fetch(reroute(app, url), { method, headers, body, signal });
      await new Promise<void>((resolve) => app.loop.later(resolve));
    }
    cancel() {
      this.cancelling.abort();
    }
  }
  return { NativeRequest, NativeResponse };
}

export const network: StandIn = (app) => ({
  turbo: {
    Networking: requests(app),
    RNCNetInfo: { getCurrentState: async () => networkState(app.device) },
    WebSocketModule: sockets(app),
  },
  expo: { ExpoFetchModule: fetching(app) },
});
