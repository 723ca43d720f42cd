import { canOpenLink, openLink } from '../../platform';

const FORBIDDEN_SCHEME = /^(javascript|vbscript|data|blob|file|content|about):/i;
const SCHEME_WITH_HOST = /^[a-z][a-z\d+.-]*:\/\//i;
const ENCODED_ASCII = /%([0-7][\da-f])/gi;
const NOT_PRINTABLE = /[^!-~]/g;

// Not `decodeURIComponent`, which gives up on the whole address at one stray percent sign.
function decode(address: string): string {
  const decoded = address.replace(ENCODED_ASCII, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  return decoded === address ? address : decode(decoded);
}

/** Browsers skip blanks and control characters in a scheme, so they must not hide one here. */
const isForbidden = (address: string) => FORBIDDEN_SCHEME.test(decode(address).replace(NOT_PRINTABLE, ''));

function withScheme(address: string) {
  const hasScheme = canOpenLink(address) || SCHEME_WITH_HOST.test(address) || isForbidden(address);
  return hasScheme ? address : `http://${address}`;
}

/** Opens an address that came from another person, unless it could run code or reach local data. Never rejects. */
export async function openUrlSafely(address?: string): Promise<void> {
  const trimmed = address?.trim();
  if (!trimmed) return;
  const url = withScheme(trimmed);
  await openLink(url).catch(() => console.warn(`Don't know how to open URI: ${url}`));
}
