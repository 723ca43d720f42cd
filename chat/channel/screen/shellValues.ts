import { useState } from 'react';
import type { ChannelState, ComposerConfig } from '../../../clients/chat';
import type { AttachmentPickerSettings } from '../../root/contexts/AttachmentPickerContext';
import type { MessageContentType } from '../../root/contexts/MessagesContext';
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

const CONTENT_ORDER: MessageContentType[] = [
  'quoted_reply',
  'gallery',
  'files',
  'poll',
  'ai_text',
  'attachments',
  'location',
  'text',
];
const PICKER_HEIGHT = 333;
const SELECTION_BAR_HEIGHT = 72;

// Every row reads these values, so they follow single flags and nothing that a message changes.
const selectFrozen = ({ data }: ChannelState) => data?.frozen ?? false;
const selectPendingDisposal = ({ pendingDisposal }: ChannelState) => pendingDisposal;
const selectPollsEnabled = ({ polls }: ComposerConfig) => polls.enabled;
const selectOffersCommands = ({ availableCommands }: { availableCommands: unknown[] }) =>
  availableCommands.length > 0;

export function useChannelValue(props: ChannelShellProps) {
  const disabled = useStateStore(props.channel.state, selectFrozen);
  return useCreateChannelContext({
    allowDateSeparatorForSystemMessages: props.allowDateSeparatorForSystemMessages ?? false,
    channel: props.channel,
    disabled,
    enableMessageGroupingByUser: props.enableMessageGroupingByUser ?? true,
    enforceUniqueReaction: props.enforceUniqueReaction ?? false,
    hasPendingInitialTargetLoad: props.hasPendingInitialTargetLoad,
    hideDateSeparators: props.hideDateSeparators ?? false,
    hideStickyDateHeader: props.hideStickyDateHeader ?? false,
    initializeOnMount: props.initializeOnMount,
    maxTimeBetweenGroupedMessages: props.maxTimeBetweenGroupedMessages,
  });
}

export function useMessagesValue({ channel, ...props }: ChannelShellProps) {
  const isPendingDisposal = useStateStore(channel.state, selectPendingDisposal);
  const arePollsEnabled = useStateStore(channel.messageComposer.configState, selectPollsEnabled);
  const allowsPolls = arePollsEnabled && !isPendingDisposal && Boolean(channel.id);

  return useCreateMessagesContext({
    additionalPressableProps: props.additionalPressableProps,
    channelId: channel.id ?? '',
    customMessageSwipeAction: props.customMessageSwipeAction,
    disableTypingIndicator: props.disableTypingIndicator,
    dismissKeyboardOnMessageTouch: props.dismissKeyboardOnMessageTouch ?? true,
    enableMessageGroupingByUser: props.enableMessageGroupingByUser ?? true,
    enableSwipeToReply: props.enableSwipeToReply ?? true,
    FlatList: props.FlatList ?? NativeHandlers.FlatList,
    forceAlignMessages: props.forceAlignMessages,
    getMessageGroupStyle: props.getMessageGroupStyle,
    giphyVersion: props.giphyVersion ?? 'fixed_height',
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
    hasCreatePoll: allowsPolls && (props.hasCreatePoll ?? true),
    isAttachmentEqual: props.isAttachmentEqual,
    markdownRules: props.markdownRules,
    messageActions: props.messageActions,
    messageContentOrder: props.messageContentOrder ?? CONTENT_ORDER,
    messageOverlayTargetId: props.messageOverlayTargetId,
    messageSwipeToReplyHitSlop: props.messageSwipeToReplyHitSlop,
    messageTextNumberOfLines: props.messageTextNumberOfLines,
    myMessageTheme: props.myMessageTheme,
    onAlsoSentToChannelHeaderPress: props.onAlsoSentToChannelHeaderPress,
    onLongPressMessage: props.onLongPressMessage,
    onPressInMessage: props.onPressInMessage,
    onPressMessage: props.onPressMessage,
    reactionListPosition: props.reactionListPosition ?? 'top',
    reactionListType: props.reactionListType ?? 'clustered',
    selectReaction: props.selectReaction,
    shouldShowUnreadUnderlay: props.shouldShowUnreadUnderlay ?? true,
    supportedReactions: props.supportedReactions ?? reactionData,
    urlPreviewType: props.urlPreviewType ?? 'full',
  });
}

export function usePickerSettings(props: ChannelShellProps): AttachmentPickerSettings {
  const { bottomSheetRef, closePicker, openPicker } = useAttachmentPickerBottomSheet();
  const { disableAttachmentPicker = !isImageMediaLibraryAvailable() } = props;

  return useSteadyRecord({
    attachmentPickerBottomSheetHeight:
      props.attachmentPickerBottomSheetHeight ??
      (disableAttachmentPicker ? SELECTION_BAR_HEIGHT : PICKER_HEIGHT),
    attachmentSelectionBarHeight: props.attachmentSelectionBarHeight ?? SELECTION_BAR_HEIGHT,
    bottomInset: props.bottomInset ?? 0,
    bottomSheetRef,
    closePicker: useStableCallback(() => closePicker(bottomSheetRef)),
    disableAttachmentPicker,
    numberOfAttachmentImagesToLoadPerCall: props.numberOfAttachmentImagesToLoadPerCall ?? 25,
    numberOfAttachmentPickerImageColumns: props.numberOfAttachmentPickerImageColumns ?? 3,
    openPicker: useStableCallback(() => openPicker(bottomSheetRef)),
    shouldRenderAttachmentPicker: props.shouldRenderAttachmentPicker ?? true,
    topInset: props.topInset ?? 0,
  });
}

export function useInputSettings(props: ChannelShellProps, picker: AttachmentPickerSettings) {
  const [messageInputHeightStore] = useState(() => new MessageInputHeightStore());
  const offersCommands = useStateStore(props.channel.configState, selectOffersCommands);

  return useCreateInputMessageInputContext({
    additionalTextInputProps: props.additionalTextInputProps,
    asyncMessagesLockDistance: props.asyncMessagesLockDistance ?? 50,
    asyncMessagesMinimumPressDuration: props.asyncMessagesMinimumPressDuration ?? 500,
    asyncMessagesSlideToCancelDistance: props.asyncMessagesSlideToCancelDistance ?? 75,
    attachmentPickerBottomSheetHeight: picker.attachmentPickerBottomSheetHeight,
    attachmentSelectionBarHeight: picker.attachmentSelectionBarHeight,
    audioRecordingEnabled: props.audioRecordingEnabled ?? false,
    audioRecordingSendOnComplete: props.audioRecordingSendOnComplete ?? false,
    channelId: props.channel.id,
    compressImageQuality: props.compressImageQuality,
    createPollOptionGap: props.createPollOptionGap,
    focusInputOnPickerClose: props.focusInputOnPickerClose ?? true,
    handleAttachButtonPress: props.handleAttachButtonPress,
    hasCameraPicker: props.hasCameraPicker ?? isImagePickerAvailable(),
    hasCommands: props.hasCommands ?? offersCommands,
    hasFilePicker: props.hasFilePicker ?? isDocumentPickerAvailable(),
    hasImagePicker: props.hasImagePicker ?? (isImagePickerAvailable() || isImageMediaLibraryAvailable()),
    messageInputFloating: props.messageInputFloating ?? false,
    messageInputHeightStore,
    openPollCreationDialog: props.openPollCreationDialog,
    setInputRef: props.setInputRef,
  });
}
