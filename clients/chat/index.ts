export type { ReminderRecord, TimestampNS } from '../protocol';
export { asTimestampNS, FILES_PATH, msToNs, nowNs, nsToDate, nsToMs } from '../protocol';
export { asError, generateRandomId, isNetworkError, RequestError, type TokenOrProvider } from '../shared';
export * from './attachments';
export type { ClientConfig, ClientOptions } from './ClientConfig';
export { ChannelPaginator, type ChannelPaginatorOptions } from './channels/ChannelPaginator';
export { type ChannelConfig, ChatChannel } from './channels/ChatChannel';
export type { ChannelData, ChannelState, ReadState } from './channels/channelState';
export type { ReceiptsSnapshot, ReceiptsTracker } from './channels/ReceiptsTracker';
export { AttachmentManager } from './composer/AttachmentManager';
export type { ComposerConfig } from './composer/composerConfig';
export { type LinkPreview, LinkPreviewsManager } from './composer/LinkPreviewsManager';
export { MessageComposer, type MessageComposerState } from './composer/MessageComposer';
export type * from './composer/suggestions/types';
export { TextComposer, type TextComposerState, type TextSelection } from './composer/TextComposer';
export type { StatusReporter } from './connection/NetworkConnection';
export { DravelChat } from './DravelChat';
export type { ChatEvent, ChatEventType, Subscription } from './events';
export { CanceledError, isCanceledError } from './http/errors';
export { HttpInstance } from './http/HttpInstance';
export type { AdapterResponse, RequestConfig, UploadProgressEvent } from './http/types';
export { parseLinksFromText } from './links';
export type { FocusSignal } from './messages/MessageFocus';
export type { MessageOperations } from './messages/MessageOperations';
export {
  DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT,
  type MessagePaginator,
  type MessagePaginatorState,
  type UnreadSnapshot,
} from './messages/MessagePaginator';
export { NotificationManager } from './notifications/NotificationManager';
export * from './notifications/types';
export { AbstractOfflineDB, type OfflineState } from './offline/AbstractOfflineDB';
export { persist } from './offline/persist';
export type * from './offline/storage';
export type * from './offline/storedRecords';
export { OutgoingTasks } from './offline/TaskStore';
export type { ClientPoll } from './polls/ClientPoll';
export {
  POLL_COMPOSER_VALIDATION_CODE,
  type PollComposer,
  type PollComposerState,
  type PollDraft,
  type PollDraftOption,
  type PollOptionError,
  VOTE_LIMIT_RANGE,
} from './polls/PollComposer';
export { PollVoteList } from './polls/PollVoteList';
export * from './polls/types';
export * from './records';
export { type Reminder, withReminder } from './reminders/ReminderManager';
export type { ReminderFilters } from './reminders/reminderFilters';
export { CommandSearchSource } from './search/CommandSearchSource';
export type { SearchSort } from './search/filters';
export {
  type MessageSearchChannelFilters,
  type MessageSearchFilters,
  MessageSearchSource,
} from './search/MessageSearchSource';
export {
  ChannelMemberSearchSource,
  type FilterBuilderOptions,
  UserSearchSource,
} from './search/peopleSources';
export type { SearchSource, SearchSourceState } from './search/SearchSource';
export type { SearchSourceOptions } from './search/ServiceSearchSource';
export { LiveList } from './store/LiveList';
export { isPatch, MergedStateStore } from './store/MergedStateStore';
export type { PagedState } from './store/PagedQuery';
export { SignalStore } from './store/SignalStore';
export { arePicksEqual, StateStore, type Unsubscribe } from './store/StateStore';
export { ChatThread, type ThreadState } from './threads/ChatThread';
export type { ChatThreadManager } from './threads/ChatThreadManager';
export type { Transport } from './transport/Transport';
export { toLocalAttachment } from './uploads/localAttachment';
export type { UploadManagerState } from './uploads/UploadManager';
export type { UserMute } from './users/Relations';
