import type { GestureResponderEvent } from 'react-native';
import type { MessageContextValue } from '../../root/contexts/MessageContext';
import type { MessagePressEvent } from '../../root/contexts/messagePress';

const report = (handler?: ((press: MessagePressEvent) => void) | null) =>
  handler ? (event: GestureResponderEvent) => handler({ emitter: 'messageContent', event }) : undefined;

/** Hands the presses of an area of the bubble to the message's controller. */
export const getContentPressProps = ({ onLongPress, onPress, onPressIn }: MessageContextValue) => ({
  onLongPress: report(onLongPress),
  onPress: report(onPress),
  onPressIn: report(onPressIn),
});
