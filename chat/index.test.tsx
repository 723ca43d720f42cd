/*
 * Holds the entry to a fixed public surface. Values and types have to be caught by different
 * means, so there are two tests: the first reads the exports as they are at run time and compares
 * them with the written names, the second names types through the same import and can fail only in
 * the type check. The entry gathers names with export *, so a new export in a folder's public
 * module reaches apps without an edit to the entry, and this list is what makes it show. Adding,
 * renaming or removing an export therefore means changing the list in the same step.
 */
import * as entry from '.';

/** Other apps are built on these names. One that comes or goes is a decision, and is made here too. */
const PUBLIC_NAMES = {
  root: `CompositeAccessibilityProbe HiddenA11yText NotificationAnnouncer useIncomingMessageAnnouncements Chat
    useCreateChatClient useConnectionLifecycle netInfoStatusReporter useCreateChatContext
    useNetworkConnectionState useNetworkConnectionStateSelector useWSConnectionState
    useWSConnectionStateSelector useSettledWSConnectionHealth getNotificationVariant NotificationIcon
    Notification NotificationList NotificationTargetProvider useNotificationTargetContext
    useResolvedNotificationTarget useNotificationApi excludeCanceledUploadNotifications
    isNotificationTargetPanel isBuiltInNotificationTargetPanel getNotificationTargetTag
    addNotificationTargetTag addExactNotificationTargetTag getChannelNotificationHostId
    getThreadNotificationHostId isNotificationTargetEqual hasNotificationTargetTag getNotificationTarget
    getNotificationTargetPanel getNotificationTargetPanels registerActiveNotificationTarget
    registerNotificationActionTarget getActiveNotificationTarget getNotificationActionTarget
    resolveNotificationTargetTagIfNeeded isNotificationForTarget isNotificationForPanel`,
  attachments: `Attachment AudioAttachment PlayPauseButton URLPreviewCompact URLPreview FileAttachment
    FileAttachmentGroup FileIcon Gallery Giphy GiphyImage AttachmentUploadIndicatorUI
    AttachmentUploadIndicator VideoThumbnail buildGallery HasPinched IsSwiping ImageGalleryWithContext
    ImageGallery clamp AnimatedGalleryImage AnimatedGalleryVideo ImageGalleryFooterWithContext
    ImageGalleryFooter ImageGalleryHeader ImageGalleryGrid ImageGalleryVideoControl
    useImageGalleryVideoPlayer ProgressControl WaveProgressBar`,
  composer: `CircularProgressIndicator MediaUploadProgressOverlay AutoCompleteInput CommandsHeader EmojiHeader
    AutoCompleteSuggestionHeader MentionSuggestionItem EmojiSuggestionItem CommandSuggestionItem
    AutoCompleteSuggestionItem DEFAULT_LIST_HEIGHT AutoCompleteSuggestionList InputView
    EnhancedMentionContent EnhancedMentionIcon MentionBroadcastItem MentionItem MentionRoleItem
    MentionUserGroupItem MentionUserItem TokenizedSuggestionParts AttachButton AttachmentUploadPreviewList
    CooldownTimer InputButtonsWithContext InputButtons MessageComposer MessageComposerLeadingView
    MessageComposerTrailingView MessageInputFooterView MessageInputHeaderView MessageInputLeadingView
    MessageInputTrailingView OutputButtonsWithContext OutputButtons SendButton
    SendMessageDisallowedIndicator ShowThreadMessageInChannelButtonWithContext
    ShowThreadMessageInChannelButton StopMessageStreamingButton AudioRecorder
    AudioRecordingButtonWithContext AudioRecordingButton AudioRecordingInProgress
    AudioRecordingLockIndicator AudioRecordingPreview AudioRecordingWaveform MicPositionProvider
    useMicPositionContext FileUploadInProgressIndicator FileUploadRetryIndicator
    FileUploadNotSupportedIndicator ImageUploadInProgressIndicator ImageUploadRetryIndicator
    ImageUploadNotSupportedIndicator AudioAttachmentUploadPreview FileAttachmentUploadPreview
    ImageAttachmentUploadPreview useAudioRecorder useCooldownRemaining ReplyWithContext MemoizedReply Reply
    ReplyMessageView AITypingIndicatorView AIStates useAIState`,
  picker: `AttachmentPicker AttachmentPickerGenericContent AttachmentCommandNativePickerItem
    AttachmentCommandPickerItem AttachmentCommandPicker AttachmentPollPicker AttachmentCameraPicker
    AttachmentFilePicker AttachmentPickerContent AttachmentMediaPickerIcon AttachmentMediaPicker
    renderAttachmentPickerItem IOS_LIMITED_DEEPLINK isIosLimited AttachmentPickerSelectionBar
    AttachmentTypePickerButton MediaPickerButton CameraPickerButton FilePickerButton PollPickerButton
    CommandsPickerButton ImageOverlaySelectedComponent`,
  channel: `reactionData Channel useCreateChannelContext useCreateInputMessageInputContext useCreateThreadContext
    useJumpToLatestOnOpen DateHeader useMarkRead useMessageList useOwnUnreadCount useTypingString
    InlineDateSeparator InlineLoadingMoreIndicatorWithContext InlineLoadingMoreIndicator
    InlineLoadingMoreRecentIndicatorWithContext InlineLoadingMoreRecentIndicator InlineUnreadIndicator
    MessageList MessageFlashList MessageSystem NetworkDownIndicator SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY
    SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY ScrollToBottomButton TypingIndicator
    TypingIndicatorContainer getGroupStyle getDateSeparatorValue useMessageDateSeparator
    useMessageGroupStyles Thread InlineLoadingMoreThreadIndicator ThreadFooterComponent
    DefaultThreadListEmptyPlaceholder DefaultThreadListLoadingIndicator
    DefaultThreadListLoadingNextIndicator DefaultThreadListComponent ThreadList`,
  channelList: `ChannelList ChannelListFooterLoadingIndicator ChannelListHeaderErrorIndicator
    ChannelListHeaderNetworkDownIndicator ChannelListLoadingIndicator ChannelListView Skeleton
    useChannelMembersState useChannelOnlineMemberCount useMutedChannels useMutedUsers useOpenChannelSheet ChannelDetailsHeader
    ChannelActionItemView ChannelDetailsBottomSheet ChannelLastMessagePreview
    ChannelMessagePreviewDeliveryStatus ChannelPreview ChannelPreviewMessage ChannelPreviewView
    ChannelPreviewMutedStatus ChannelPreviewPinnedStatus ChannelPreviewStatus ChannelPreviewTitle
    ChannelPreviewTypingIndicator ChannelPreviewUnreadCount useChannelPreviewData
    useChannelPreviewDraftMessage useChannelPreviewPollLabel useChannelPreviewDisplayName
    useChannelPreviewDisplayPresence useIsChannelMuted useIsChannelPinned useChannelTypingState
    useChannelTypingUsers useTypingUsers`,
  message: `useCreateMessageContext useMessageOperations useStreamingMessage useIsMessageDeliveredToOthers
    useIsMessageReadByOthers useMessageDeliveredData useMessageReadData Message MessageOverlayWrapper
    MessageAuthor MessageBounceWithContext MessageBounce MessageBlocked MessageContent MessageDeleted
    MessageError MessageFooter MessageHeader MessagePinnedHeader MessageReminderHeader
    MessageSavedForLaterHeader SentToChannelHeader MessageReplies MessageRepliesAvatarsWithContext
    MessageRepliesAvatars MessageItemView MessageMark MessageStatus MessageTextContainer MessageTimestamp
    ReactionListBottom ReactionListTop ReactionListClusteredWithContext ReactionListClustered
    ReactionListItem ReactionListCountItem ReactionListItemWrapper MarkdownReactiveScrollView renderText
    ListOutput StreamingMessageView`,
  ui: `EmptyStateIndicator LoadingDot LoadingDots LoadingErrorIndicator LoadingIndicator Avatar ChannelAvatar
    UserAvatar AvatarStack UserAvatarStack AvatarGroup UserAvatarGroup VideoPlayIndicator Button BadgeCount
    BadgeNotification OnlineIndicator ErrorBadge GiphyBadge ImgurBadge Input SpeedSettingsButton GiphyChip
    BottomSheetModal DravelBottomSheetModalFlatList ImageBackground SvgAwareImage Spinner
    getRightActionsLayout RightActions SwipableWrapper EmptyList EmptySearchResult SearchInput
    SelectionCircle`,
  overlay: `useMessageActions useWithPortalKeyboardSafety useMessageActionHandlers messageActions MessageActionList
    MessageActionListItem MessageUserReactionsSelectorItem MessageUserReactions MessageUserReactionsAvatar
    MessageReactionPickerList EmojiViewerButton MessageReactionPicker toUnicodeScalarString
    upsertReactionInList reconcileUpdatedReactionInList removeReactionFromList useFetchReactions
    PortalWhileClosingView`,
  polls: `PollHeader PollContent Poll CreatePollContent CreatePoll GenericPollButton ViewResultsButton
    ShowAllOptionsButton ShowAllCommentsButton SuggestOptionButton AddCommentButton EndVoteButton
    PollButtons CreatePollOption CreatePollOptions AnswerListAddCommentButton PollAnswerListItem
    PollAnswersListContent PollAnswersList PollInputDialog MultipleVotesSettings PollAllOptionsContent
    PollAllOptions PollOption VoteButton PollResultsContent PollResults ShowAllVotesButton PollResultsItem
    renderPollOptionFullResultsItem PollOptionFullResultsContent PollOptionFullResults PollModal
    PollModalHeader usePollState usePollStateStore usePollAnswersPagination usePollOptionVotesPagination
    usePollTextTranslation`,
  contexts: `accessibilityContextDefaultValue AccessibilityContext AccessibilityProvider useAccessibilityContext
    DEFAULT_ANIMATIONS noTransitions WithAnimations useAnimationsContext AttachmentPickerContext
    AttachmentPickerProvider useAttachmentPickerContext WithComponents useComponentsContext
    BottomSheetContext BottomSheetProvider useBottomSheetContext ChannelContext ChannelProvider
    useChannelContext ChannelsContext ChannelsProvider useChannelsContext chatConfigContextDefaultvalue
    ChatConfigContext ChatConfigProvider useChatConfigContext ChatContext ChatProvider useChatContext
    ImageGalleryProvider ImageGalleryContext useImageGalleryContext KeyboardContext KeyboardProvider
    useKeyboardContext MessageContext MessageProvider useMessageContext MessageOverlayRuntimeProvider
    useMessageOverlayRuntimeContext MessageOverlayTargetProvider useMessageOverlayTargetContext
    useCreateMessageInputContext useMessageInputContext MessageInputProvider useMessageComposer
    useAttachmentManagerState useMessageComposerHasSendableData pendingUploadsEnabledSelector
    usePendingUploadsEnabled MessageComposerAPIContext MessageComposerAPIProvider
    useMessageComposerAPIContext MessagesContext MessagesProvider useMessagesContext OverlayProvider
    allOwnCapabilities OwnCapabilitiesContext OwnCapabilitiesProvider useOwnCapabilitiesContext mergeThemes
    ThemeContext ThemeProvider useTheme DEFAULT_STATUS_ICON_SIZE BASE_AVATAR_SIZE Colors defaultTheme
    ThreadContext ThreadProvider useThreadContext ThreadsContext ThreadsProvider useThreadsContext
    ThreadListItemContext ThreadListItemProvider useThreadListItemContext useTranslationContext
    getDisplayName useChannelDetailsContext ChannelAddMembersContext ChannelAddMembersProvider
    useChannelAddMembersContext ChannelEditDetailsContext ChannelEditDetailsProvider
    useChannelEditDetailsContext ChannelFileAttachmentListContext ChannelFileAttachmentListProvider
    useChannelFileAttachmentListContext ChannelPinnedMessageListContext ChannelPinnedMessageListProvider
    useChannelPinnedMessageListContext ChannelMemberListContext ChannelMemberListProvider
    useChannelMemberListContext ChannelMediaListContext ChannelMediaListProvider useChannelMediaListContext
    PollContextProvider usePollContext CreatePollContentProvider useCreatePollContentContext
    AudioPlayerContext AudioPlayerProvider useAudioPlayerContext useActiveAudioPlayer`,
  notifications: `inAppNotificationsStore openInAppNotification closeInAppNotification
    parseNotificationTargetTag getNotificationTargetFromComposer getExplicitNotificationTargetPanels
    setNotificationTargetTag`,
  furtherContexts: `TranslationContext OverlayContext useOverlayContext AccessibilityAnnouncerContext
    useAccessibilityAnnouncer`,
  channelPieces: `KeyboardCompatibleView StickyHeader UnreadMessagesNotification ThreadListItem
    ThreadListItemComponent ThreadListItemMessagePreview ThreadListUnreadBanner
    ThreadMessagePreviewDeliveryStatus attachmentTypeIconMap`,
  details: `ChannelDetails ChannelDetailsContent ChannelDetailsContext ChannelDetailsContextProvider
    ChannelDetailsActionsSection ChannelDetailsActionItem ChannelDetailsMemberSection
    ChannelDetailsNavigationSection ChannelDetailsProfile ChannelDetailsEditButton ChannelDetailsNavHeader
    ChannelEditDetailsForm ChannelEditDetailsFormContent ChannelEditDetailsFormHeader ChannelEditImageSheet
    ChannelEditName AddMemberSearchResultItem ChannelAddMembersButton ChannelAddMembersForm
    ChannelAddMembersFormContent ChannelAddMembersFormHeader ChannelMemberActionsSheet ChannelMemberItem
    ChannelMemberList MemberListLoadingSkeleton UserListLoadingSkeleton FileAttachmentItem FileAttachmentList
    FileAttachmentListLoadingSkeleton FileAttachmentListSectionHeader MediaItem MediaList
    MediaListLoadingSkeleton PinnedMessageItem PinnedMessageList PinnedMessageListLoadingSkeleton RoleItem
    RoleList`,
  // What an app needs to write its own piece for a slot of the details.
  detailsHooks: `useMemberRoles useUserActivityStatus useChannelDetailsActionItems
    useChannelDetailsMembersPreview useChannelDetailsMemberStatusText getChannelDetailsNavigationItems
    useChannelDetailsNavigationItems useEditChannelImage useAreChannelDetailsEdited useIsImageEdited
    useIsNameEdited useFileAttachmentListSections useMediaList DEFAULT_VISIBLE_MEMBER_COUNT
    useRtlMirrorSwitchStyle`,
  look: `createStyles foundations primitives components lightSemantics darkSemantics useButtonStyles
    buttonSizes buttonPadding`,
  icons: `Archive ArrowShareLeft Audio Bell BlockUser Bookmark Camera Check CheckAll Checkmark ChevronLeft
    ChevronRight CircleBan CommandsIcon Copy CurveLineLeftUp Delete DOC Edit FilePickerIcon Flag Folder
    GiphyIcon ImageGrid Loading MenuPointHorizontal MessageBubbleEmpty MessageFlag Minus Mute Pause PDF
    Picture Pin Play Plus PollThumbnail Recorder Reload Resend RootPath RootSvg Search SendRight Share Smile
    Sound Stop ThreadReply Time Unknown Unpin UnreadIndicator UserAdd UserDelete Video VideoIcon ZIP`,
  stores: 'StateStore MergedStateStore isPatch',
  hooks: `useStateStore useIsTargetedMessage getOtherUserInDirectChannel getNotificationErrorOptions
    useChannelActions buildDefaultChannelActionItems getChannelActionItems useChannelActionItems
    useChannelActionItemsById buildDefaultChannelMemberActionItems getChannelMemberActionItems
    useChannelMemberActionItems useUserActions useAppStateListener useDisplayedChannelMemberCount
    useChannelMemberCount useChannelName useChannelImage useChannelMembershipState useChannelOwnCapabilities
    useCanEditChannel useCanAddMembersToChannel useChannelMuteActive useIsDirectChat useIsChannelMember
    useDraveli18n getTranslatedMessage useTranslatedMessage useViewport useScreenDimensions
    useScreenOrientation useChannel useMessagePaginator usePendingAttachmentUpload useStableCallback
    useLoadingImage isSvgUri useIsSvg useMessageReminder useQueryReminders useAfterKeyboardOpenCallback
    useClientNotifications useInAppNotificationsState usePortalSettledCallback useRAFCoalescedValue
    useAudioPlayer useMarkMessagePlayed useAttachmentPickerState MessageDeliveryStatus
    useMessageDeliveryStatus useGroupedAttachments useMessagePreviewIcon useMessagePreviewText useLazyRef`,
  entry: `DEFAULT_HIGHLIGHT_DURATION defaultNativeHandlers registerNativeHandlers iOS14RefreshGallerySelection
    SqliteClient SqliteClientError OfflineDB OfflineStoreApis version getPlayableVideoUrl
    englishCalendarFormats Draveli18n createGenerateVideoThumbnails createNativeMultipartUploader
    createNativeMultipartUpload AndroidAudioEncoder AndroidOutputFormat IOSAudioQuality IOSOutputFormat
    DEFAULT_COMPONENTS coverScreens interruptAudio recoverPhoto`,
};

// Equality works in both directions: an export that is not listed fails, and so does a listed name
// that the entry lacks. Types such as ChatProps and OverlayProviderProps are erased before the
// code runs, so they do not belong in the list. A clash can surface here as well: by the module
// rules, a name that two export * lines supply from different sources is left out of the namespace
// with no error at import, while a name exported explicitly, such as Chat, wins over the starred
// ones.
test('the entry hands out its public names and nothing else', () => {
  // The keys of the families are not compared, so a name may move to another family freely. It may
  // stand in one family only, though: a module has each export once, and a second mention would
  // make this array longer than the one read from the entry. The split takes line breaks and
  // indentation as one separator, so stores gives StateStore, MergedStateStore and isPatch, and a
  // family wrapped over ten lines is read the same way. A space before the first or after the last
  // name would add an empty string, which no export can match here.
  const names = Object.values(PUBLIC_NAMES).flatMap((family) => family.split(/\s+/));
  // An export whose value is undefined counts as not handed out, since an app could do nothing
  // with it. If its name is listed the comparison fails; if it is not, it goes unnoticed. Nothing
  // but undefined is dropped: an exported 0, false, null or empty text still counts, which is why
  // the value is compared with undefined and not merely tested for truth. flatMap unpacks arrays
  // only, so the empty array adds no element and a name goes in as one whole string.
  const handedOut = Object.entries(entry).flatMap(([name, item]) => (item === undefined ? [] : name));
  // Both sides are sorted by the same default rule, so neither the order of exports nor the order
  // of families matters. That rule puts capitals before small letters, so Reply comes before
  // useAIState on both sides. sort changes the arrays in place, which does no harm as both were
  // made for this test. The entry is the received side and the list the expected one: a renamed
  // export shows up as one name too many and one too few. Only names are compared, not what they
  // stand for; that Giphy is the attachment view and not the icon is settled by the slots test.
  expect(handedOut.sort()).toEqual(names.sort());
});

// Records leave nothing to look for at run time: it is the type check that fails here.
test('the entry names the records of the phone handlers', () => {
  // The namespace import carries types as well as values, so entry.PickImageOptions resolves only
  // while the entry passes that type on. No object is needed, because the record is given as a
  // type argument. When the tests run, these calls check nothing and the test passes whatever the
  // records hold, so a change to one of them has to go through the type check.
  expectTypeOf<entry.PickImageOptions>().toHaveProperty('maxNumberOfFiles');
  // One property stands for the whole record: it shows that the name still leads to a type with
  // that field. The other fields of PlaybackStatus can change without a failure here.
  expectTypeOf<entry.PlaybackStatus>().toHaveProperty('isPlaying');
  // The check asks only whether the key exists. A durationMillis that became optional or changed
  // its type would still pass, as no further matcher is chained to look at the type of the value.
  expectTypeOf<entry.RecordingStatus>().toHaveProperty('durationMillis');
  // The same holds for a function: playAsync has to be there, but its parameters and its result
  // are not compared. A new record that apps need by name takes a line like these, since the list
  // of names above cannot notice a type that comes or goes.
  expectTypeOf<entry.SoundReturnType>().toHaveProperty('playAsync');
});
