import type { IncomingMessage } from 'node:http';
import proxyAddress from '@fastify/proxy-addr';
import ipaddr from 'ipaddr.js';

/** Names where a request comes from, for whatever is counted by address. */
export type AddressOf = (request: IncomingMessage) => string;

/** Only the named proxies are believed when they say for whom they ask. */
export function addressesBehind(trustedProxies: string[] = []): AddressOf {
  const isTrusted = proxyAddress.compile(trustedProxies);
  return (request) => {
    const text = proxyAddress(request, isTrusted);
    if (!ipaddr.isValid(text)) return 'unknown';
    const address = ipaddr.process(text);
    // One household has a whole /64 to choose from.
    return address instanceof ipaddr.IPv6 ? address.parts.slice(0, 4).join() : address.toString();
  };
}
