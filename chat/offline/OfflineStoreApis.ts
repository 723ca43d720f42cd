import { getChannelsForFilterSort, upsertCidsForQuery } from './queries/channelQueries';
import { deleteDraft, getDraft, upsertDraft } from './queries/drafts';
import {
  addPendingTask,
  deletePendingTask,
  dropPendingTasks,
  getPendingTasks,
  updatePendingTask,
} from './queries/pendingTasks';
import { channelExists, getAllChannelIds, getChannels, getMembers, getReads } from './queries/readChannels';
import { getChannelMessages, getMessageMarks, getReactionsForFilterSort } from './queries/readMessages';
import {
  getAppSettings,
  getLastSyncedAt,
  upsertAppSettings,
  upsertUserSyncStatus,
} from './queries/syncStatus';
import {
  deleteChannel,
  deleteMember,
  upsertChannelData,
  upsertChannels,
  upsertMembers,
  upsertReads,
} from './queries/writeChannels';
import {
  deleteMessage,
  deleteMessagesForChannel,
  deleteReaction,
  insertMessageMark,
  insertReaction,
  softDeleteMessage,
  updateMessage,
  updateReaction,
  upsertMessages,
  upsertPoll,
} from './queries/writeMessages';

/** The queries of the offline store, for apps that put together a storage object of their own. */
export const OfflineStoreApis = {
  deleteChannel,
  deleteMember,
  deleteMessage,
  deleteMessagesForChannel,
  getAllChannelIds,
  getAppSettings,
  getChannelMessages,
  getChannels,
  getChannelsForFilterSort,
  getReactionsForFilterSort,
  getLastSyncedAt,
  getMembers,
  getMessageMarks,
  getReads,
  updateMessage,
  updatePendingTask,
  updateReaction,
  insertReaction,
  insertMessageMark,
  deleteReaction,
  upsertAppSettings,
  upsertChannelData,
  upsertChannels,
  upsertCidsForQuery,
  upsertUserSyncStatus,
  upsertMembers,
  upsertMessages,
  upsertReads,
  upsertPoll,
  addPendingTask,
  deletePendingTask,
  getPendingTasks,
  softDeleteMessage,
  channelExists,
  dropPendingTasks,
  getDraft,
  upsertDraft,
  deleteDraft,
};
