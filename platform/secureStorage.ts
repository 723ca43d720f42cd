import * as SecureStore from 'expo-secure-store';

export interface SecureStorage {
  /** False where entries last only until the page is closed or reloaded. */
  isLasting: boolean;
  /** Whether an entry that cannot be read may stay so, however often the device is started anew. */
  readonly mayBeGone?: boolean;
  /** Nothing for an absent or damaged entry; rejects while the device cannot tell, and for what was not deleted but is gone. */
  get(name: string): Promise<string | undefined>;
  set(name: string, text: string): Promise<void>;
  delete(name: string): Promise<void>;
}

/**
 * An update of Android can damage the system's key for good. It then neither reads nor writes, and is never replaced, but
 * another one can be made. An entry lies under one of the two.
 */
const SPARE_KEY = { keychainService: 'spare' };

export const secureStorage: SecureStorage = {
  isLasting: true,
  mayBeGone: true,
  get: async (name) =>
    (await SecureStore.getItemAsync(name)) ?? (await SecureStore.getItemAsync(name, SPARE_KEY)) ?? undefined,
  async set(name, text) {
    const isWritten = await SecureStore.setItemAsync(name, text).then(
      () => true,
      () => false,
    );
    if (!isWritten) await SecureStore.setItemAsync(name, text, SPARE_KEY);
    // Only now, since both keys may be away for a while. That a full disk deletes nothing is no reason to refuse the new text.
    await SecureStore.deleteItemAsync(name, isWritten ? SPARE_KEY : {}).catch(() => {});
  },
  async delete(name) {
    await Promise.all([SecureStore.deleteItemAsync(name), SecureStore.deleteItemAsync(name, SPARE_KEY)]);
  },
};
