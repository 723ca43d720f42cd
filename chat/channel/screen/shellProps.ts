import type { PropsWithChildren } from 'react';
import type { ChatChannel, ChatThread } from '../../../clients/chat';
import type { AttachmentPickerSettings } from '../../root/contexts/AttachmentPickerContext';
import type { ChannelContextValue } from '../../root/contexts/ChannelContext';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import type { OwnCapabilitiesContextValue } from '../../root/contexts/OwnCapabilitiesContext';
import type { KeyboardCompatibleViewProps } from './KeyboardCompatibleView';

type Settings = Omit<ChannelContextValue, 'channel' | 'disabled'> &
  Omit<MessagesContextValue, 'channelId'> &
  Omit<AttachmentPickerSettings, 'bottomSheetRef' | 'closePicker' | 'openPicker'> &
  Omit<MessageInputSettings, 'messageInputHeightStore' | 'showPollCreationDialog'>;

export interface ChannelShellProps extends PropsWithChildren, Partial<Settings> {
  additionalKeyboardAvoidingViewProps?: KeyboardCompatibleViewProps;
  /** Lets a recording start without pausing the one that plays. */
  allowConcurrentAudioPlayback?: boolean;
  channel: ChatChannel;
  disableKeyboardCompatibleView?: boolean;
  /** With false, a chat that was left in old history stays there. */
  initializeOnMount?: boolean;
  keyboardBehavior?: KeyboardCompatibleViewProps['behavior'];
  /** The distance from the top of the window to the screen's parent. */
  keyboardVerticalOffset?: number;
  /** A flag given here takes the place of what the channel grants. */
  overrideOwnCapabilities?: Partial<OwnCapabilitiesContextValue>;
  /** Set by a thread's screen. */
  thread?: ChatThread;
}
