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
