/*
 * Connects the storage interface of the chat client to the SQLite store on the phone. Nearly all
 * of its methods are the store's functions under the names that the client calls; a few only
 * rename arguments. Creating the object hands over the encryption key getter, and initializeDB
 * then opens the database and keeps an error that the app may want to read.
 */
import { AbstractOfflineDB, type DravelChat, type OfflineStorage } from '../../clients/chat';
import { OfflineStoreApis as apis } from './OfflineStoreApis';
import { type EncryptionKeyGetter, SqliteClient } from './SqliteClient';
import { SqliteClientError } from './SqliteClientError';

export interface OfflineDBOptions {
  client: DravelChat;
  /** Without it the database is not encrypted. */
  getEncryptionKey?: EncryptionKeyGetter;
  /** After more missed changes than this, the chats are loaded anew. False for no limit. */
  maxSyncEventsLimit?: number | false;
}

/** The storage object of a chat client, on the phone's SQLite database. */
export class OfflineDB extends AbstractOfflineDB {
  /** Why the last `initializeDB` failed, if the app can do something about it. */
  initializationError?: SqliteClientError;

  constructor({ client, getEncryptionKey, maxSyncEventsLimit }: OfflineDBOptions) {
    super({ client, syncMaxEventCount: maxSyncEventsLimit === false ? undefined : maxSyncEventsLimit });
    // The getter sits on the SqliteClient class and not on this object, so a later OfflineDB
    // replaces it for all, even with undefined. It has to be set before initializeDB runs.
    SqliteClient.getEncryptionKey = getEncryptionKey;
  }

  /**
   * These are instance fields, set only after super() has returned, so the base constructor cannot
   * use them yet.
   */
  upsertCidsForQuery = apis.upsertCidsForQuery;
  upsertChannels = apis.upsertChannels;
  upsertUserSyncStatus = apis.upsertUserSyncStatus;
  upsertAppSettings = apis.upsertAppSettings;
  upsertPoll = apis.upsertPoll;
  upsertDraft = apis.upsertDraft;
  getDraft = apis.getDraft;
  deleteDraft = apis.deleteDraft;
  upsertChannelData = apis.upsertChannelData;
  upsertReads = apis.upsertReads;
  upsertMessages = apis.upsertMessages;
  upsertMembers = apis.upsertMembers;
  updateMessage = apis.updateMessage;
  getChannels: OfflineStorage['getChannels'] = ({ cids, userId }) =>
    apis.getChannels({ channelIds: cids, userId });
  /**
   * Unpacks the query: its filter_conditions become the filters and its sort is passed separately,
   * next to the whole options. Without options both are undefined.
   */
  getChannelsForQuery: OfflineStorage['getChannelsForQuery'] = ({ options, userId }) =>
    apis.getChannelsForFilterSort({
      filters: options?.filter_conditions,
      options,
      sort: options?.sort,
      userId,
    });
  getAllChannelCids = apis.getAllChannelIds;
  getLastSyncedAt = apis.getLastSyncedAt;
  getAppSettings = apis.getAppSettings;
  getReactions = apis.getReactionsForFilterSort;
  getMessageMarks = apis.getMessageMarks;
  addPendingTask = apis.addPendingTask;
  updatePendingTask = apis.updatePendingTask;
  deletePendingTask = apis.deletePendingTask;
  deleteReaction = apis.deleteReaction;
  deleteMember = apis.deleteMember;
  deleteChannel = apis.deleteChannel;
  deleteMessagesForChannel = apis.deleteMessagesForChannel;
  dropPendingTasks = apis.dropPendingTasks;
  hardDeleteMessage = apis.deleteMessage;
  softDeleteMessage = apis.softDeleteMessage;
  getPendingTasks = apis.getPendingTasks;
  updateReaction = apis.updateReaction;
  insertReaction = apis.insertReaction;
  insertMessageMark = apis.insertMessageMark;
  channelExists = apis.channelExists;
  resetDB = () => this.emptyBy(SqliteClient.resetDB);
  executeSqlBatch = SqliteClient.executeSqlBatch;

  initializeDB = async () => {
    // Cleared first, so that a successful second attempt leaves no old error behind.
    this.initializationError = undefined;
    try {
      // The await matters: without it a rejection would pass by the catch below.
      return await SqliteClient.initializeDatabase();
    } catch (error) {
      // Other errors are not kept here, but every error is thrown on to the caller.
      if (error instanceof SqliteClientError) this.initializationError = error;
      throw error;
    }
  };
}
