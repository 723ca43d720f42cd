/*
 * Turns environment variables into the settings that the server starts with. `readSettings` reads
 * the host first, because the relay falls back to it, and leaves each group to a reader of its
 * own. A reader throws a sentence with the variable's name, so one bad value means no settings at
 * all.
 */
import { isIP } from 'node:net';
import path from 'node:path';
import ipaddr from 'ipaddr.js';
import type { ServerOptions } from './createServer';
import type { PushOptions } from './push/Push';
import type { RelayOptions } from './relay/startRelay';

export interface Settings extends ServerOptions {
  port: number;
  host: string;
}

/**
 * The filter drops the empty strings that splitting leaves at the ends: unset or blank gives [],
 * and "a, b" gives ["a", "b"].
 */
const listOf = (setting = '') => setting.split(/[\s,]+/).filter(Boolean);

function readTls({ VINTO_TLS_CERT: cert, VINTO_TLS_KEY: key }: NodeJS.ProcessEnv) {
  if (!cert && !key) return undefined;
  if (!cert || !key) throw new Error('Set both VINTO_TLS_CERT and VINTO_TLS_KEY, or neither.');
  return { certFile: cert, keyFile: key };
}

function readPort(env: NodeJS.ProcessEnv, name: string, usual: number) {
  // An empty variable counts as unset, while "0" is a text and stays port 0. "eighty" becomes NaN
  // and fails the integer check.
  const port = Number(env[name] || usual);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`${name} must be a number up to 65535.`);
  return port;
}

/**
 * With neither variable the result describes a relay to listen on, with both it names outside
 * addresses and their secret. One alone throws.
 */
function readRelay(env: NodeJS.ProcessEnv, host: string): RelayOptions {
  const urls = listOf(env.VINTO_TURN_URLS);
  const secret = env.VINTO_TURN_SECRET;
  if (urls.length === 0 && !secret)
    return { port: readPort(env, 'VINTO_RELAY_PORT', 3478), host: env.VINTO_RELAY_HOST || host };
  if (urls.length === 0 || !secret)
    throw new Error('Set both VINTO_TURN_URLS and VINTO_TURN_SECRET, or neither.');
  // A browser refuses to make any connection with an address that it cannot read.
  if (!urls.every((url) => /^(turns?|stun):[^/]+$/.test(url)))
    throw new Error(
      'VINTO_TURN_URLS takes addresses such as turn:turn.example:3478, with commas between them.',
    );
  return { urls, secret };
}

function readProxies(env: NodeJS.ProcessEnv) {
  const proxies = listOf(env.VINTO_TRUSTED_PROXY);
  // `isIP` gives 0 for what is no address, so "true" passes neither check.
  if (!proxies.every((proxy) => isIP(proxy) || ipaddr.isValidCIDR(proxy)))
    throw new Error('VINTO_TRUSTED_PROXY takes addresses such as 127.0.0.1 or 172.18.0.0/16.');
  return proxies;
}

function readPush(env: NodeJS.ProcessEnv): PushOptions {
  // Lower case first, so "Push.example" is kept as "push.example". The pattern wants a dot and
  // refuses a scheme, port or path.
  const hosts = listOf(env.VINTO_PUSH_HOSTS?.toLowerCase());
  if (!hosts.every((host) => /^[\w-]+(\.[\w-]+)+$/.test(host)))
    throw new Error('VINTO_PUSH_HOSTS takes names such as push.example, with commas between them.');
  const contact = env.VINTO_PUSH_CONTACT || undefined;
  // Both checks are needed: the first limits the scheme, the second refuses an address that has
  // the right scheme but does not parse.
  if (contact && !(/^(mailto|https):/.test(contact) && URL.canParse(contact)))
    throw new Error('VINTO_PUSH_CONTACT takes an address such as mailto:ann@example.org.');
  return { hosts, contact, firebaseAccountFile: env.VINTO_FIREBASE_ACCOUNT || undefined };
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  const host = env.HOST || '127.0.0.1';
  return {
    port: readPort(env, 'PORT', 8080),
    host,
    relay: readRelay(env, host),
    push: readPush(env),
    dataFolder: path.resolve(env.VINTO_DATA || 'data'),
    setupKey: env.VINTO_SETUP_KEY?.trim(),
    webFolder: path.join(__dirname, '..', 'dist', 'web'),
    tls: readTls(env),
    trustedProxies: readProxies(env),
  };
}
