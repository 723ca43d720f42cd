/*
 * Turns one flat set of props into the nested contexts that a channel's or a thread's screen
 * reads. The props first get their defaults, then each hook picks its own fields and returns the
 * value for one provider, and the tree below hands these values out. The picker's settings are
 * made before the composer's, which take two heights from them. Two small components inside the
 * tree draw nothing and exist for their effects, since they need a place below the providers.
 */
import { useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { NotificationAnnouncer } from '../../root/accessibility/NotificationAnnouncer';
import { AudioPlayerProvider, useAudioPlayerContext } from '../../root/audio/AudioPlayerContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { AttachmentPickerProvider } from '../../root/contexts/AttachmentPickerContext';
import { ChannelProvider } from '../../root/contexts/ChannelContext';
import { MessageComposerProvider } from '../../root/contexts/MessageComposerContext';
import { MessagesProvider } from '../../root/contexts/MessagesContext';
import { OwnCapabilitiesProvider } from '../../root/contexts/OwnCapabilitiesContext';
import { useJumpToLatestOnOpen } from '../lifecycle/useJumpToLatestOnOpen';
import { useStopTypingInBackground } from '../lifecycle/useStopTypingInBackground';
import { useCreateOwnCapabilitiesContext } from './contextBuilders';
import type { ChannelShellProps } from './shellProps';
import {
  useChannelValue,
  useInputSettings,
  useMessagesValue,
  usePickerSettings,
  withDefaults,
} from './shellValues';

/**
 * A component around a single hook: ChannelShell can leave the element out by condition, which
 * React does not allow for a hook call, and here the hook runs inside the providers.
 */
function JumpToLatestOnOpen() {
  useJumpToLatestOnOpen();
  return null;
}

/** When the screen turns to another chat, what played in the first has no card any more that could stop it. */
function PauseOnLeaving({ cid }: { cid?: string }) {
  // The effect does nothing on mount and only returns its cleanup. When cid goes from A to B,
  // React runs the cleanup kept for A, which pauses the pool's players; the same happens on
  // unmount. Without cid among the dependencies a change of chat would not pause them.
  const { audioPlayerPool } = useAudioPlayerContext();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each chat has its own end
  useEffect(() => () => audioPlayerPool?.pauseAll(), [audioPlayerPool, cid]);
  return null;
}

/** The frame of a channel's or a thread's screen: it gives the views inside it their contexts. */
export function ChannelShell(given: ChannelShellProps) {
  const props = withDefaults(given);
  // The default for initializeOnMount stands here because withDefaults does not fill it in; the
  // channel context gets the prop as it was given, which may be undefined.
  const { channel, children, initializeOnMount = true, overrideOwnCapabilities, thread } = props;
  const { AttachmentPicker, KeyboardCompatibleView, MessageInputProvider } = useComponentsContext();
  const channelValue = useChannelValue(props);
  const capabilities = useCreateOwnCapabilitiesContext({
    channel,
    overrideCapabilities: overrideOwnCapabilities,
  });
  const messagesValue = useMessagesValue(props);
  const pickerSettings = usePickerSettings(props);
  // The pair keeps its identity until the channel or the thread changes, so readers of the
  // composer context are not drawn again whenever the shell is.
  const composerValue = useMemo(() => ({ channel, thread }), [channel, thread]);
  const inputSettings = useInputSettings(props, pickerSettings);
  useStopTypingInBackground(channel, thread);

  // The additional props are spread last and win over the three before them: keyboardBehavior
  // 'padding' together with an additional behavior of 'height' gives 'height'.
  return (
    <KeyboardCompatibleView
      behavior={props.keyboardBehavior}
      enabled={!props.disableKeyboardCompatibleView}
      keyboardVerticalOffset={props.keyboardVerticalOffset}
      {...props.additionalKeyboardAvoidingViewProps}
    >
      <ChannelProvider value={channelValue}>
        <OwnCapabilitiesProvider value={capabilities}>
          <MessagesProvider value={messagesValue}>
            <AttachmentPickerProvider value={pickerSettings}>
              <MessageComposerProvider value={composerValue}>
                <MessageInputProvider value={inputSettings}>
                  <AudioPlayerProvider
                    value={{ allowConcurrentAudioPlayback: props.allowConcurrentAudioPlayback }}
                  >
                    <NotificationAnnouncer />
                    <PauseOnLeaving cid={channel.cid} />
                    {initializeOnMount && <JumpToLatestOnOpen />}
                    <View style={styles.content}>{children}</View>
                    {pickerSettings.shouldRenderAttachmentPicker && <AttachmentPicker />}
                  </AudioPlayerProvider>
                </MessageInputProvider>
              </MessageComposerProvider>
            </AttachmentPickerProvider>
          </MessagesProvider>
        </OwnCapabilitiesProvider>
      </ChannelProvider>
    </KeyboardCompatibleView>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
