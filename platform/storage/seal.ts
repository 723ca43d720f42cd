/** Every entry has a key of its own, so two tabs never race to make a shared one. */
export interface Sealed {
  key: CryptoKey;
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

/**
 * For a browser's database: nobody comes upon the words by looking through the disk. They are encrypted, but their key
 * lies beside them, so whoever takes the database apart can read them. Photos and other files are not encrypted.
 */
export async function seal(text: string): Promise<Sealed> {
  const extractable = false;
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, extractable, [
    'encrypt',
    'decrypt',
  ]);
  const iv = crypto.getRandomValues(new Uint8Array(12));
  return {
    key,
    iv,
    data: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text)),
  };
}

export const unseal = async ({ key, iv, data }: Sealed): Promise<string> =>
  new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data));

const MOST_LAST_BYTES = 2 ** 20;
const STREAM = { name: 'AES-CTR', counter: new Uint8Array(16), length: 64 };

/**
 * Encrypting takes longer than the last moment of a page. What the text is mixed with then is made beforehand, and serves
 * once. Gives nothing for a text that is longer than that.
 */
export async function prepareLastSeal() {
  const extractable = false;
  const key = await crypto.subtle.generateKey({ name: 'AES-CTR', length: 256 }, extractable, [
    'encrypt',
    'decrypt',
  ]);
  const stream = new Uint8Array(await crypto.subtle.encrypt(STREAM, key, new Uint8Array(MOST_LAST_BYTES)));
  const sealAtOnce = (text: string): string | undefined => {
    const bytes = new TextEncoder().encode(text);
    if (bytes.length > stream.length) return undefined;
    const mixed = stream.subarray(0, bytes.length).map((each, index) => each ^ Number(bytes[index]));
    return Array.from(mixed, (each) => String.fromCharCode(each)).join('');
  };
  return { key, sealAtOnce };
}

export const unsealLast = async (key: CryptoKey, sealed: string): Promise<string> =>
  new TextDecoder().decode(
    await crypto.subtle.decrypt(
      STREAM,
      key,
      Uint8Array.from(sealed, (each) => each.charCodeAt(0)),
    ),
  );
