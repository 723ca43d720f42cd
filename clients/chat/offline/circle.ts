import type { RelationsRecord, ReminderRecord, ServiceSettings, UserRecord } from '../../protocol';
import { sameItems } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { publishContent } from '../store/publish';
import type { OfflineStorage } from './storage';

/** What the client knows apart from its chats. A catching up sends only the people who changed. */
export interface Circle {
  users: UserRecord[];
  relations?: RelationsRecord;
  reminders: ReminderRecord[];
  settings: ServiceSettings;
}

// The tables know people only through chats, so this is kept as the settings of an id that no user can have.
const KEY = '#circle';

export const circleOf = ({ users, relations, reminders, settings }: DravelChat): Circle => ({
  users: users.records(),
  relations: relations.record,
  reminders: reminders.all(),
  settings: settings.getLatestValue(),
});

const partsOf = ({ users, relations, reminders, settings }: Circle) => [
  ...users,
  relations,
  ...reminders,
  settings,
];

export const circleWrites = async (db: OfflineStorage, stored: Circle | undefined, circle: Circle) =>
  stored && sameItems(partsOf(stored), partsOf(circle))
    ? []
    : db.upsertAppSettings({ appSettings: circle, userId: KEY, execute: false });

export const readCircle = async (db: OfflineStorage) =>
  (await db.getAppSettings({ userId: KEY })) as Circle | null;

export function restoreCircle(client: DravelChat, { users, relations, reminders, settings }: Circle): void {
  publishContent(client.settings, settings);
  client.sync.applyUsers(users);
  // The client may still hold those of the user before.
  client.relations.distrust();
  if (relations) client.relations.merge(relations);
  client.emit({ type: 'reminders.loaded', reminders });
}
