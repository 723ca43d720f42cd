/*
 * Checks the table of default pieces that the entry exports as DEFAULT_COMPONENTS. The first test
 * compares its filled keys with the two written lists in both directions, so a default that
 * appears or disappears fails it. The second goes from each slot to the export that stands for it
 * and demands one and the same value on both sides. Importing the entry is all the setup needed,
 * because the table is built while its modules load. A new slot needs its name in SLOTS, and a
 * line in DEFAULT_OF too if its default is exported under another name.
 */
import * as entry from '.';

/** Apps replace pieces by these names. */
const SLOTS = {
  notifications: 'Notification NotificationIcon NotificationList',
  ui: `EmptyStateIndicator LoadingErrorIndicator MessageListLoadingIndicator ChannelPreviewAvatar
    ImageComponent`,
  channelList: `ChannelDetailsBottomSheet ChannelListFooterLoadingIndicator ChannelListHeaderErrorIndicator
    ChannelListHeaderNetworkDownIndicator ChannelListLoadingIndicator ChannelPreview ChannelPreviewLastMessage
    ChannelPreviewMessage ChannelPreviewMessageDeliveryStatus ChannelPreviewMutedStatus
    ChannelPreviewPinnedStatus ChannelPreviewStatus ChannelPreviewTitle ChannelPreviewTypingIndicator
    ChannelPreviewUnreadCount Skeleton ChannelDetailsHeader`,
  channel: `DateHeader InlineDateSeparator InlineUnreadIndicator KeyboardCompatibleView MessageSystem
    NetworkDownIndicator ScrollToBottomButton StickyHeader TypingIndicator TypingIndicatorContainer
    UnreadMessagesNotification ThreadListComponent ThreadListEmptyPlaceholder ThreadListItem
    ThreadListItemMessagePreview ThreadListLoadingIndicator ThreadListLoadingMoreIndicator
    ThreadListUnreadBanner ThreadMessagePreviewDeliveryStatus`,
  message: `Message MessageAuthor MessageBlocked MessageBounce MessageContent MessageDeleted MessageError
    MessageFooter MessageHeader MessageItemView MessageMark MessagePinnedHeader MessageReminderHeader
    MessageReplies MessageRepliesAvatars MessageSavedForLaterHeader MessageStatus MessageSwipeContent
    MessageTimestamp ReactionListBottom ReactionListClustered ReactionListCountItem ReactionListItem
    ReactionListItemWrapper ReactionListTop SentToChannelHeader StreamingMessageView`,
  composer: `AttachButton AttachmentUploadPreviewList AudioAttachmentUploadPreview AudioRecorder
    AudioRecordingInProgress AudioRecordingLockIndicator AudioRecordingPreview AudioRecordingWaveform
    AutoCompleteSuggestionHeader AutoCompleteSuggestionItem AutoCompleteSuggestionList MentionSuggestionItem
    CooldownTimer CircularProgressIndicator FileAttachmentUploadPreview FileUploadInProgressIndicator
    FileUploadNotSupportedIndicator FileUploadRetryIndicator ImageAttachmentUploadPreview
    ImageUploadInProgressIndicator ImageUploadNotSupportedIndicator ImageUploadRetryIndicator InputButtons
    InputView MediaUploadProgressOverlay MessageComposerLeadingView MessageComposerTrailingView
    MessageInputFooterView MessageInputHeaderView MessageInputLeadingView MessageInputTrailingView Reply
    SendButton SendMessageDisallowedIndicator ShowThreadMessageInChannelButton StartAudioRecordingButton
    StopMessageStreamingButton VideoAttachmentUploadPreview`,
  picker: 'AttachmentPickerContent AttachmentPickerSelectionBar ImageOverlaySelectedComponent',
  attachments: `Attachment AttachmentUploadIndicator AudioAttachment FileAttachment FileAttachmentGroup
    FileAttachmentIcon FilePreview Gallery Giphy ImageLoadingFailedIndicator ImageLoadingIndicator
    UnsupportedAttachment UrlPreview URLPreviewCompact VideoThumbnail ImageGalleryFooter ImageGalleryGrid
    ImageGalleryHeader ImageGalleryVideoControls`,
  overlay: `MessageActionList MessageActionListItem MessageReactionPicker MessageUserReactions
    MessageUserReactionsAvatar MessageUserReactionsItem MessageOverlayBackground`,
  polls: `PollButtons PollHeader PollAllOptionsContent PollAnswersListContent PollResultsContent
    PollOptionFullResultsContent`,
  details: `ChannelAddMembersButton ChannelAddMembersForm ChannelAddMembersFormContent
    ChannelAddMembersFormHeader ChannelDetailsActionsSection ChannelDetailsActionItem
    ChannelDetailsMemberSection ChannelDetailsNavigationSection ChannelDetailsProfile ChannelDetailsContent
    ChannelDetailsEditButton ChannelDetailsNavHeader ChannelEditDetailsForm ChannelEditDetailsFormContent
    ChannelEditDetailsFormHeader ChannelEditImageSheet ChannelEditName ChannelMemberActionsSheet
    ChannelMemberItem ChannelMemberList RoleItem RoleList FileAttachmentItem FileAttachmentList MediaItem
    MediaList PinnedMessageItem PinnedMessageList`,
  // How the channel's shell reaches two pieces of later folders.
  shell: 'AttachmentPicker MessageInputProvider',
};

/**
 * These are keys of the icon table, not exports: ArrowBoxLeft stands here, yet the entry's list of
 * public names does not have it.
 */
const ICONS = `ArrowBoxLeft ArrowShareLeft ArrowUp ArrowUpRight Audio Bell BlockUser Bookmark Camera Check
  CheckAll Checkmark ChevronLeft ChevronRight ChevronUp CircleBan CircleMinus Code CommandsIcon Copy Cross
  CurveLineLeftUp Delete DOC DotGrid Down Edit Exclamation ExclamationCircle EyeOpen File FilePickerIcon Flag
  Folder Giphy GiphyIcon ImageGrid Imgur InfoTooltip Lightning Link Loading Lock MapPin Megaphone
  MenuPointHorizontal MessageBubbleEmpty MessageFlag Mic Minus MoreEmojis Mute NewClose OtherFileIcon Pause
  PDF PeopleIcon PhotoIcon Picture Pin Play Plus PollIcon PollThumbnail Presentation Recorder Reload
  ReplyConnectorLeft ReplyConnectorRight Resend Search SendRight Share Shield Smile Sound SpreadSheet Stop
  ThreadReply Tick Time Unknown Unlock Unpin UnreadIndicator UserAdd UserDelete Video VideoIcon Warning
  XCircle ZIP`;

/** The slots whose default is public under another name. */
const DEFAULT_OF: Record<string, string> = {
  ChannelPreview: 'ChannelPreviewView',
  ChannelPreviewAvatar: 'ChannelAvatar',
  ChannelPreviewLastMessage: 'ChannelLastMessagePreview',
  ChannelPreviewMessageDeliveryStatus: 'ChannelMessagePreviewDeliveryStatus',
  FileAttachmentIcon: 'FileIcon',
  ImageComponent: 'SvgAwareImage',
  ImageGalleryVideoControls: 'ImageGalleryVideoControl',
  MessageListLoadingIndicator: 'LoadingIndicator',
  StartAudioRecordingButton: 'AudioRecordingButton',
  ThreadListComponent: 'DefaultThreadListComponent',
  ThreadListEmptyPlaceholder: 'DefaultThreadListEmptyPlaceholder',
  ThreadListItem: 'ThreadListItemComponent',
  ThreadListLoadingIndicator: 'DefaultThreadListLoadingIndicator',
  ThreadListLoadingMoreIndicator: 'DefaultThreadListLoadingNextIndicator',
  UrlPreview: 'URLPreview',
};

/**
 * The icon table sits under one key among the slots, so it is taken out first, or "icons" would
 * count as a slot. This also keeps apart names used on both sides: Giphy is a slot and an icon.
 */
const { icons, ...pieces } = entry.DEFAULT_COMPONENTS;
/**
 * Splitting on runs of whitespace lets the lists wrap and indent freely, but a list must not begin
 * or end with a space, which would yield an empty name. Repeats stay in, so a name written twice
 * fails the comparison. 'Reply Message' and 'Poll' give Message, Poll, Reply.
 */
const sorted = (...families: string[]) => families.flatMap((family) => family.split(/\s+/)).sort();
/**
 * A key whose value is undefined or null adds nothing, so a slot that is declared but holds no
 * piece does not count as having a default.
 */
const filled = (table: object) =>
  Object.entries(table)
    .flatMap(([name, piece]) => (piece ? name : []))
    .sort();

test('these slots and icons have a default, and no others', () => {
  // Joining and sorting drops the families, so a slot may move from one to another without effect.
  expect(filled(pieces)).toEqual(sorted(...Object.values(SLOTS)));
  expect(filled(icons)).toEqual(sorted(ICONS));
});

test('a public view is the very one that its slot holds, so an app can wrap it', () => {
  const views: Record<string, unknown> = entry;
  const astray = Object.entries(pieces).filter(([slot, piece]) => {
    // ChannelPreview shows why the table is needed: the entry has an export of that very name, but
    // the slot has to be compared with ChannelPreviewView. ChannelPreviewAvatar is no export at
    // all, so without its line the check would pass over it.
    const name = DEFAULT_OF[slot] ?? slot;
    // A slot with no export to its name, such as MessageSwipeContent, passes. The comparison is by
    // identity, so a second wrapper around the same view is reported even if it draws the same.
    return name in views && views[name] !== piece;
  });
  // Comparing slot names rather than a count lets a failure say which slots differ.
  expect(astray.map(([slot]) => slot)).toEqual([]);
});
