import * as SecureStore from 'expo-secure-store';

export interface SecureStorage {
  /** False where entries last only until the page is closed or reloaded. */
  isLasting: boolean;
  /** Nothing for an absent or damaged entry; rejects while the device cannot tell. */
  get(name: string): Promise<string | undefined>;
  set(name: string, text: string): Promise<void>;
  delete(name: string): Promise<void>;
}

export const secureStorage: SecureStorage = {
  isLasting: true,
  get: async (name) => (await SecureStore.getItemAsync(name)) ?? undefined,
  set: (name, text) => SecureStore.setItemAsync(name, text),
  delete: (name) => SecureStore.deleteItemAsync(name),
};
