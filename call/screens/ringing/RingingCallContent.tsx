/*
 * Chooses one screen for a ringing call from its calling state, and while it rings also from who
 * created it. The outer view holds the place and the press handling, while the inner component
 * reads the state and swaps the screens. Going back is offered only on the screens before and
 * after the call, which receive `onBackPress`.
 */
import { View } from 'react-native';
import { CallingState } from '../../../clients/call';
import { aimedPresses, useRenewal } from '../../../platform';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { createStyles } from '../../providers/theme/createStyles';
import { type CallContentProps, CallContent as DefaultContent } from '../in-call/CallContent';
import { COVER } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { IncomingCall as DefaultIncoming, type IncomingCallProps } from './IncomingCall';
import {
  CallLeftIndicator as DefaultLeft,
  CallPreparingIndicator as DefaultPreparing,
  type IndicatorProps,
} from './indicators';
import { OutgoingCall as DefaultOutgoing, type OutgoingCallProps } from './OutgoingCall';

export interface RingingCallContentProps extends IndicatorProps {
  /**
   * For this and the other replaceable screens, undefined means the default, and null leaves the
   * place empty in that state.
   */
  CallContent?: Piece<CallContentProps, 'landscape'>;
  CallLeftIndicator?: Piece<IndicatorProps>;
  CallPreparingIndicator?: Piece<IndicatorProps>;
  IncomingCall?: Piece<IncomingCallProps, 'landscape'>;
  landscape?: boolean;
  OutgoingCall?: Piece<OutgoingCallProps, 'landscape'>;
}

/** Fills its parent with the screen that fits the call's state, from the first ring until it is left. */
export function RingingCallContent(props: RingingCallContentProps) {
  const styles = useStyles();
  return (
    <View {...aimedPresses} style={styles.container}>
      <Screen {...props} />
    </View>
  );
}

function Screen({
  CallContent = DefaultContent,
  CallLeftIndicator = DefaultLeft,
  CallPreparingIndicator = DefaultPreparing,
  IncomingCall = DefaultIncoming,
  landscape,
  onBackPress,
  OutgoingCall = DefaultOutgoing,
}: RingingCallContentProps) {
  const { useCallCallingState } = useCallStateHooks();
  const callingState = useCallCallingState();
  // A second tap on "Accept" must not hang up.
  useRenewal(callingState);
  // Without a call in the context this falls to the incoming screen. The capital letter matters,
  // as JSX would take a lower-case name for a built-in element.
  const Ringing = useCall()?.isCreatedByMe ? OutgoingCall : IncomingCall;
  switch (callingState) {
    case CallingState.RINGING:
      return Ringing && <Ringing landscape={landscape} />;
    case CallingState.LEFT:
      return CallLeftIndicator && <CallLeftIndicator onBackPress={onBackPress} />;
    case CallingState.IDLE:
      return CallPreparingIndicator && <CallPreparingIndicator onBackPress={onBackPress} />;
    // Joining, joined, reconnecting and offline all end here. As the same component stays in the
    // same place, React keeps it mounted, with its state, when the connection drops and returns.
    default:
      return CallContent && <CallContent landscape={landscape} />;
  }
}

const useStyles = createStyles(({ ringingCallContent }) => ({
  container: { ...COVER, ...ringingCallContent.container },
}));
