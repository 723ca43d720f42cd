import type { TestPerson } from '../../../server/testing';
import type { StoreFile } from '../../../testing/offlineStore';
import type { RealFamily } from './realFamily';

export interface StartOptions {
  isDown?: boolean;
  maxSyncEventsLimit?: number;
}

/** Starts the app on a store's file, without waiting for a connection. For Node only. */
export async function startStored(
  family: RealFamily,
  file: StoreFile,
  person: TestPerson,
  { isDown = false, ...options }: StartOptions = {},
) {
  const phone = family.phoneOf(person, { client: { timing: { storeDelay: 5 } } });
  phone.line.isDown = isDown;
  const connected = phone.client.connectUser(person, person.chatToken);
  connected.catch(() => {});
  return { ...phone, connected, db: await file.attach(phone.client, options) };
}
