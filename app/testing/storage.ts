import type { SecureStorage } from '../../platform';

/** A secure storage whose entries a test can see and spoil. An entry that is an error cannot be read. */
export function createTestStorage(initial: Record<string, string | Error> = {}) {
  const entries = { ...initial };
  const storage: SecureStorage = {
    isLasting: true,
    async get(name) {
      const entry = entries[name];
      if (entry instanceof Error) throw entry;
      return entry;
    },
    async set(name, text) {
      entries[name] = text;
    },
    async delete(name) {
      delete entries[name];
    },
  };
  return { storage, entries };
}
