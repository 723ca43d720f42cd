/*
 * Computes the context values that ChannelShell hands to its providers. Props pass through
 * withDefaults first, and the hooks then join them with single flags read from the channel's
 * stores and with what the phone's handlers offer. Each hook ends in a builder that returns the
 * earlier record until a telling field changes, so a draw of the screen does not by itself redraw
 * the readers. The hooks share no state except the picker's settings, which have to be computed
 * before the composer's.
 */
import { useState } from 'react';
import type { ChannelState, ComposerConfig } from '../../../clients/chat';
import type { AttachmentPickerSettings } from '../../root/contexts/AttachmentPickerContext';
import type { ChannelContextValue } from '../../root/contexts/ChannelContext';
import { CONTENT_ORDER, type MessagesContextValue } from '../../root/contexts/MessagesContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import { withInputs } from '../../root/contexts/withInputs';
import { MessageInputHeightStore } from '../../root/MessageInputHeightStore';
import {
  isDocumentPickerAvailable,
  isImageMediaLibraryAvailable,
  isImagePickerAvailable,
  NativeHandlers,
} from '../../root/native/NativeHandlers';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { reactionData } from '../reactionData';
import {
  useCreateChannelContext,
  useCreateInputMessageInputContext,
  useCreateMessagesContext,
  useSteadyRecord,
} from './contextBuilders';
import type { ChannelShellProps } from './shellProps';
import { useAttachmentPickerBottomSheet } from './useAttachmentPickerBottomSheet';

/**
 * Sheet height while the media picker is in use; usePickerSettings takes it when the app gives no
 * height.
 */
const PICKER_HEIGHT = 333;
/**
 * Serves twice: as the default height of the selection bar, and as the sheet's height when the
 * picker is disabled and the bar is all that has to fit.
 */
const SELECTION_BAR_HEIGHT = 72;

// Every row reads these values, so they follow single flags and nothing that a message changes.
const selectFrozen = ({ data }: ChannelState) => data?.frozen ?? false;
const selectPendingDisposal = ({ pendingDisposal }: ChannelState) => pendingDisposal;
const selectPollsEnabled = ({ polls }: ComposerConfig) => polls.enabled;
/**
 * Reduces the list to a yes or no. Going from 3 commands to 4 leaves the value true, so the
 * composer's settings stay the same; going from 1 to 0 turns it false.
 */
const selectOffersCommands = ({ availableCommands }: { availableCommands: unknown[] }) =>
  availableCommands.length > 0;

/** The phone's handlers are asked at every draw: an app may register them late. */
const getDefaults = () =>
  ({
    allowDateSeparatorForSystemMessages: false,
    asyncMessagesLockDistance: 50,
    asyncMessagesMinimumPressDuration: 500,
    asyncMessagesSlideToCancelDistance: 75,
    attachmentSelectionBarHeight: SELECTION_BAR_HEIGHT,
    audioRecordingEnabled: false,
    audioRecordingSendOnComplete: false,
    bottomInset: 0,
    dismissKeyboardOnMessageTouch: true,
    enableMessageGroupingByUser: true,
    enableSwipeToReply: true,
    enforceUniqueReaction: false,
    FlatList: NativeHandlers.FlatList,
    focusInputOnPickerClose: true,
    giphyVersion: 'fixed_height',
    hasCameraPicker: isImagePickerAvailable(),
    hasFilePicker: isDocumentPickerAvailable(),
    hasImagePicker: isImagePickerAvailable() || isImageMediaLibraryAvailable(),
    hideDateSeparators: false,
    hideStickyDateHeader: false,
    messageContentOrder: CONTENT_ORDER,
    messageInputFloating: false,
    numberOfAttachmentImagesToLoadPerCall: 25,
    numberOfAttachmentPickerImageColumns: 3,
    reactionListPosition: 'top',
    reactionListType: 'clustered',
    shouldRenderAttachmentPicker: true,
    shouldShowUnreadUnderlay: true,
    supportedReactions: reactionData,
    topInset: 0,
    urlPreviewType: 'full',
  }) satisfies Partial<ChannelShellProps>;

/**
 * Every key that getDefaults returns becomes required, so the hooks below read those props without
 * a fallback. Props outside that list, such as hasCreatePoll or initializeOnMount, stay optional
 * and get their default, if there is one, where they are read.
 */
type ShellProps = ChannelShellProps & Required<Pick<ChannelShellProps, keyof ReturnType<typeof getDefaults>>>;

/** Only what is absent takes its default: a given `null` stays. */
export const withDefaults = (props: ChannelShellProps): ShellProps => withInputs(getDefaults(), props);

/**
 * The builder watches only the channel and the frozen flag. A new hideDateSeparators, or a new
 * hasPendingInitialTargetLoad, is therefore not handed out by itself; it arrives with the next
 * record, made when the channel changes or is frozen or thawed. The satisfies clause makes the
 * compiler reject a field of the context that is not listed here, even an optional one.
 */
export function useChannelValue(props: ShellProps) {
  const disabled = useStateStore(props.channel.state, selectFrozen);
  return useCreateChannelContext({
    allowDateSeparatorForSystemMessages: props.allowDateSeparatorForSystemMessages,
    channel: props.channel,
    disabled,
    enableMessageGroupingByUser: props.enableMessageGroupingByUser,
    enforceUniqueReaction: props.enforceUniqueReaction,
    hasPendingInitialTargetLoad: props.hasPendingInitialTargetLoad,
    hideDateSeparators: props.hideDateSeparators,
    hideStickyDateHeader: props.hideStickyDateHeader,
    initializeOnMount: props.initializeOnMount,
    maxTimeBetweenGroupedMessages: props.maxTimeBetweenGroupedMessages,
  } satisfies Record<keyof ChannelContextValue, unknown>);
}

/**
 * Here hasCreatePoll gets its default, as getDefaults has no entry for it. Handlers can be written
 * inline by the screen, because the builder keeps lasting ones in the record; a new FlatList or
 * getMessageGroupStyle does make a new record.
 */
export function useMessagesValue({ channel, hasCreatePoll = true, ...props }: ShellProps) {
  const isPendingDisposal = useStateStore(channel.state, selectPendingDisposal);
  const arePollsEnabled = useStateStore(channel.messageComposer.configState, selectPollsEnabled);
  // Three conditions have to hold: polls are on in the composer's configuration, the channel is
  // not waiting for disposal, and it has an id.
  const allowsPolls = arePollsEnabled && !isPendingDisposal && Boolean(channel.id);

  // The prop hasCreatePoll can only take polls away: given as true while the composer's
  // configuration has them off, it still results in false. A channel without an id passes an empty
  // string as channelId.
  return useCreateMessagesContext({
    additionalPressableProps: props.additionalPressableProps,
    channelId: channel.id ?? '',
    customMessageSwipeAction: props.customMessageSwipeAction,
    disableTypingIndicator: props.disableTypingIndicator,
    dismissKeyboardOnMessageTouch: props.dismissKeyboardOnMessageTouch,
    enableMessageGroupingByUser: props.enableMessageGroupingByUser,
    enableSwipeToReply: props.enableSwipeToReply,
    FlatList: props.FlatList,
    forceAlignMessages: props.forceAlignMessages,
    getMessageGroupStyle: props.getMessageGroupStyle,
    giphyVersion: props.giphyVersion,
    handleBan: props.handleBan,
    handleBlockUser: props.handleBlockUser,
    handleCopy: props.handleCopy,
    handleDelete: props.handleDelete,
    handleDeleteForMe: props.handleDeleteForMe,
    handleEdit: props.handleEdit,
    handleFlag: props.handleFlag,
    handleMarkUnread: props.handleMarkUnread,
    handleMute: props.handleMute,
    handlePinMessage: props.handlePinMessage,
    handleQuotedReply: props.handleQuotedReply,
    handleReaction: props.handleReaction,
    handleRetry: props.handleRetry,
    handleThreadReply: props.handleThreadReply,
    hasCreatePoll: allowsPolls && hasCreatePoll,
    isAttachmentEqual: props.isAttachmentEqual,
    markdownRules: props.markdownRules,
    messageActions: props.messageActions,
    messageContentOrder: props.messageContentOrder,
    messageOverlayTargetId: props.messageOverlayTargetId,
    messageSwipeToReplyHitSlop: props.messageSwipeToReplyHitSlop,
    messageTextNumberOfLines: props.messageTextNumberOfLines,
    myMessageTheme: props.myMessageTheme,
    onAlsoSentToChannelHeaderPress: props.onAlsoSentToChannelHeaderPress,
    onLongPressMessage: props.onLongPressMessage,
    onPressInMessage: props.onPressInMessage,
    onPressMessage: props.onPressMessage,
    reactionListPosition: props.reactionListPosition,
    reactionListType: props.reactionListType,
    selectReaction: props.selectReaction,
    shouldShowUnreadUnderlay: props.shouldShowUnreadUnderlay,
    supportedReactions: props.supportedReactions,
    urlPreviewType: props.urlPreviewType,
  } satisfies Record<keyof MessagesContextValue, unknown>);
}

export function usePickerSettings(props: ShellProps): AttachmentPickerSettings {
  const { bottomSheetRef, closePicker, openPicker } = useAttachmentPickerBottomSheet();
  // Destructuring defaults run from top to bottom, so the height can depend on the flag settled
  // just before it. Without an image media library the flag becomes true and the height 72; with
  // one they are false and 333. A height given by the app replaces either number, so these two
  // lines must keep their order.
  const {
    disableAttachmentPicker = !isImageMediaLibraryAvailable(),
    attachmentPickerBottomSheetHeight = disableAttachmentPicker ? SELECTION_BAR_HEIGHT : PICKER_HEIGHT,
  } = props;

  // No separate telling fields are passed, so each field counts and a change in one makes a new
  // record. The two operations go through useStableCallback for that reason: a bare arrow function
  // is new at every draw and would renew the record each time. They also bind the ref, so callers
  // need no handle. Both hooks are called inside the literal and have to stay unconditional.
  return useSteadyRecord({
    attachmentPickerBottomSheetHeight,
    attachmentSelectionBarHeight: props.attachmentSelectionBarHeight,
    bottomInset: props.bottomInset,
    bottomSheetRef,
    closePicker: useStableCallback(() => closePicker(bottomSheetRef)),
    disableAttachmentPicker,
    numberOfAttachmentImagesToLoadPerCall: props.numberOfAttachmentImagesToLoadPerCall,
    numberOfAttachmentPickerImageColumns: props.numberOfAttachmentPickerImageColumns,
    openPicker: useStableCallback(() => openPicker(bottomSheetRef)),
    shouldRenderAttachmentPicker: props.shouldRenderAttachmentPicker,
    topInset: props.topInset,
  } satisfies Record<keyof AttachmentPickerSettings, unknown>);
}

/**
 * Takes the two heights from the picker's settings and not from props, since the sheet's default
 * height is worked out only there and the prop may be undefined.
 */
export function useInputSettings(props: ShellProps, picker: AttachmentPickerSettings) {
  // The initializer runs once for each mounted shell, so one height store lasts through later
  // draws and through a change of channel.
  const [messageInputHeightStore] = useState(() => new MessageInputHeightStore());
  const offersCommands = useStateStore(props.channel.configState, selectOffersCommands);
  // Unlike hasCreatePoll, a given hasCommands replaces the channel's own answer in both
  // directions: true stays true even when no command is available.
  const { hasCommands = offersCommands } = props;

  // The channelId is not a setting. The builder splits it off and uses it only to notice another
  // channel, so it does not reach the readers of the context.
  type Settings = Omit<MessageInputSettings, 'showPollCreationDialog'> & { channelId?: string };
  return useCreateInputMessageInputContext({
    additionalTextInputProps: props.additionalTextInputProps,
    asyncMessagesLockDistance: props.asyncMessagesLockDistance,
    asyncMessagesMinimumPressDuration: props.asyncMessagesMinimumPressDuration,
    asyncMessagesSlideToCancelDistance: props.asyncMessagesSlideToCancelDistance,
    attachmentPickerBottomSheetHeight: picker.attachmentPickerBottomSheetHeight,
    attachmentSelectionBarHeight: picker.attachmentSelectionBarHeight,
    audioRecordingEnabled: props.audioRecordingEnabled,
    audioRecordingSendOnComplete: props.audioRecordingSendOnComplete,
    channelId: props.channel.id,
    compressImageQuality: props.compressImageQuality,
    createPollOptionGap: props.createPollOptionGap,
    focusInputOnPickerClose: props.focusInputOnPickerClose,
    handleAttachButtonPress: props.handleAttachButtonPress,
    hasCameraPicker: props.hasCameraPicker,
    hasCommands,
    hasFilePicker: props.hasFilePicker,
    hasImagePicker: props.hasImagePicker,
    messageInputFloating: props.messageInputFloating,
    messageInputHeightStore,
    openPollCreationDialog: props.openPollCreationDialog,
    setInputRef: props.setInputRef,
  } satisfies Record<keyof Settings, unknown>);
}
