/*
 * Passes presses on an attachment to the handlers of its message, adding which kind of view was
 * pressed and any further details. A handler in `overrides` goes before the one from the contexts.
 * Nothing is opened here, since `defaultHandler` is only handed along.
 */
import type { Ref } from 'react';
import { Pressable, type PressableProps, type View } from 'react-native';
import { type MessageContextValue, useMessageContext } from '../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../root/contexts/MessagesContext';
import type { MessagePressEvent } from '../root/contexts/messagePress';

/** Each replaces what the message and its channel give. */
export type AttachmentPressProps = Partial<
  Pick<MessageContextValue, 'onLongPress' | 'onPress' | 'onPressIn' | 'preventPress'>
> &
  Pick<MessagesContextValue, 'additionalPressableProps'>;

/**
 * The three press handlers are left out, because the spread of the remaining props would put them
 * in place of the wired ones.
 */
interface AttachmentPressableProps
  extends Omit<MessagePressEvent, 'event'>,
    Omit<PressableProps, 'onLongPress' | 'onPress' | 'onPressIn'> {
  overrides?: AttachmentPressProps;
  ref?: Ref<View>;
}

/** Tells the message of presses on one of its attachments. The message decides whether `defaultHandler` runs. */
export function AttachmentPressable({
  additionalInfo,
  defaultHandler,
  emitter,
  overrides = {},
  ...pressable
}: AttachmentPressableProps) {
  const ofMessage = useMessageContext();
  const ofChannel = useMessagesContext();
  const {
    additionalPressableProps = ofChannel.additionalPressableProps,
    onLongPress = ofMessage.onLongPress,
    onPress = ofMessage.onPress,
    onPressIn = ofMessage.onPressIn,
    preventPress = ofMessage.preventPress,
  } = overrides;
  // The later spread wins: `additionalPressableProps` goes before the caller's props, and both go
  // before the values set here, `disabled` included. A long press carries no `defaultHandler`.
  return (
    <Pressable
      accessibilityRole="button"
      disabled={preventPress}
      onLongPress={(event) => onLongPress?.({ additionalInfo, emitter, event })}
      onPress={(event) => onPress?.({ additionalInfo, defaultHandler, emitter, event })}
      onPressIn={(event) => onPressIn?.({ additionalInfo, defaultHandler, emitter, event })}
      {...pressable}
      {...additionalPressableProps}
    />
  );
}
