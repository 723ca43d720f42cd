import { type LookupAddress, lookup } from 'node:dns';
import type { LookupFunction } from 'node:net';
import os from 'node:os';
import ipaddr from 'ipaddr.js';
import { Agent, fetch, type Response } from 'undici';

const MAX_REDIRECTS = 5;
const REDIRECTS = new Set([301, 302, 303, 307, 308]);
const GLOBAL_IPV6 = ipaddr.parseCIDR('2000::/3');

export type AddressRule = (ip: string) => boolean;

/** The machine answers itself past its firewall. With IPv6 its whole home network has public addresses too. */
function isOwn(address: ipaddr.IPv4 | ipaddr.IPv6) {
  const interfaces = Object.values(os.networkInterfaces()).flatMap((addresses) => addresses ?? []);
  return interfaces
    .map((own) => ipaddr.parse(own.address))
    .some((own) => own.kind() === address.kind() && address.match(own, own.kind() === 'ipv4' ? 32 : 64));
}

/** Loopback, home networks, link-local, tunnels, every other special range and this machine are not public. */
export const isPublicAddress: AddressRule = (ip) => {
  const address = ipaddr.process(ip);
  const isGlobal = address.range() === 'unicast' && (address.kind() === 'ipv4' || address.match(GLOBAL_IPV6));
  return isGlobal && !isOwn(address);
};

/** Judges the very addresses that the socket then connects to, so a name cannot answer twice differently. */
function guardedLookup(isAllowed: AddressRule): LookupFunction {
  return (host, options, answer) =>
    lookup(host, { ...options, all: true }, (error, found: LookupAddress[]) => {
      const first = found?.[0];
      if (error || !first) return answer(error ?? new Error('No address'), '');
      if (!found.every(({ address }) => isAllowed(address))) return answer(new Error('Private address'), '');
      return options.all ? answer(null, found) : answer(null, first.address, first.family);
    });
}

const guardedAgent = (isAllowed: AddressRule) => new Agent({ connect: { lookup: guardedLookup(isAllowed) } });

function checkAddress(url: URL, isAllowed: AddressRule) {
  if (url.protocol !== 'http:' && url.protocol !== 'https:') throw new Error('Not a web address');
  // A literal address is never looked up.
  const host = url.hostname.replace(/^\[|\]$/g, '');
  if (ipaddr.isValid(host) && !isAllowed(host)) throw new Error('Private address');
}

/** Leaving the loop early cancels the download. */
async function readUpTo(response: Response, maxBytes: number) {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of response.body ?? []) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= maxBytes) break;
  }
  return Buffer.concat(chunks).subarray(0, maxBytes);
}

export interface Fetched {
  /** Where the redirects ended. */
  url: URL;
  contentType: string;
  body: Buffer;
}

export interface FetchLimits {
  maxBytes: number;
  signal: AbortSignal;
  isAllowed: AddressRule;
}

/** Gets the beginning of a document that someone else named, without ever reaching into our own network. */
export async function publicFetch(
  start: URL,
  { maxBytes, signal, isAllowed }: FetchLimits,
): Promise<Fetched> {
  const dispatcher = guardedAgent(isAllowed);
  const headers = { 'user-agent': 'Vinto link preview', accept: 'text/html,image/*;q=0.8,*/*;q=0.5' };
  try {
    let url = start;
    for (let hops = 0; hops <= MAX_REDIRECTS; hops++) {
      checkAddress(url, isAllowed);
      const response = await fetch(url, { dispatcher, headers, signal, redirect: 'manual' });
      const location = REDIRECTS.has(response.status) && response.headers.get('location');
      if (!location) {
        if (!response.ok) throw new Error(`Status ${response.status}`);
        return {
          url,
          contentType: response.headers.get('content-type') ?? '',
          body: await readUpTo(response, maxBytes),
        };
      }
      await response.body?.cancel();
      // Headers are given as "latin1", and some sites write an address in UTF-8.
      url = new URL(Buffer.from(location, 'latin1').toString(), url);
    }
    throw new Error('Too many redirects');
  } finally {
    await dispatcher.destroy();
  }
}

export interface Posted {
  status: number;
  body: Buffer;
}

/** Posts to an address that someone else named, under the same guard. A redirect is an answer like any other. */
export async function publicPost(
  url: URL,
  request: { headers: Record<string, string>; body: string | Buffer },
  { maxBytes, signal, isAllowed }: FetchLimits,
): Promise<Posted> {
  checkAddress(url, isAllowed);
  const dispatcher = guardedAgent(isAllowed);
  try {
    const response = await fetch(url, { ...request, method: 'POST', dispatcher, signal, redirect: 'manual' });
    return { status: response.status, body: await readUpTo(response, maxBytes) };
  } finally {
    await dispatcher.destroy();
  }
}
