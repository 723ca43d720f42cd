import { createHmac } from 'node:crypto';
import { hashOf } from '../core/secrets';
import { OwnRelay, type OwnRelayOptions } from './OwnRelay';
import { NO_RELAY, type Relay } from './Relay';

/** A TURN server that shares a secret with this one, as coturn does with `use-auth-secret`. */
export interface OutsideRelayOptions {
  urls: string[];
  secret: string;
}

export type RelayOptions = OwnRelayOptions | OutsideRelayOptions;

/** Such credentials cannot be taken back, and must outlast a long call. */
const OUTSIDE_VALIDITY_S = 12 * 3600;
/** Others in the meantime would make a phone look for its way to the relay anew. */
const OUTSIDE_RENEWAL_S = 3600;

function outsideRelay({ urls, secret }: OutsideRelayOptions): Relay {
  return {
    ...NO_RELAY,
    iceServersFor({ cid, userId }) {
      const hour = Math.ceil(Date.now() / 1000 / OUTSIDE_RENEWAL_S) * OUTSIDE_RENEWAL_S;
      const expiry = hour + OUTSIDE_VALIDITY_S;
      const username = `${expiry}:${hashOf(`${cid} ${userId}`).slice(0, 16)}`;
      return [{ urls, username, credential: createHmac('sha1', secret).update(username).digest('base64') }];
    },
  };
}

/** Never fails: without a relay the chats work, and so do calls between phones that reach each other. */
export async function startRelay(options?: RelayOptions): Promise<Relay> {
  if (!options) return NO_RELAY;
  if ('urls' in options) return outsideRelay(options);
  return OwnRelay.start(options).catch((error: NodeJS.ErrnoException) => {
    const cause =
      error.code === 'EADDRINUSE'
        ? `Port ${options.port} is in use. Stop what runs there, or set VINTO_RELAY_PORT to another.`
        : error.message;
    return { ...NO_RELAY, advice: `The relay did not start, so calls between networks may fail. ${cause}` };
  });
}
