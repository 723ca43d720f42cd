import { useEffect } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaView } from 'react-native-safe-area-context';
import {
  CallingState,
  DravelCall,
  DravelVideo,
  type DravelVideoClient,
  RingingCallContent,
  useCallStateHooks,
  useCalls,
} from '../../call';
import { Modal, onBackPress, setAlertsAside, showAlert, useUnseen } from '../../platform';
import { TEXTS } from '../texts';
import { C } from '../ui/palette';
import { restScreens } from '../ui/restScreens';
import { s } from '../ui/styles';
import { DeviceNotice } from './DeviceNotice';
import { InCall } from './InCall';
import { LineNotice } from './LineNotice';
import { notices } from './notices';

/** Calls, above the screens. */
export function CallLayer({ client }: { client: DravelVideoClient }) {
  return (
    <DravelVideo client={client}>
      <BrokenOffAlert client={client} />
      <Ringing />
    </DravelVideo>
  );
}

/** Without it one would stand in the chat again and not know why. Whoever is called again at once needs no word. */
function BrokenOffAlert({ client }: { client: DravelVideoClient }) {
  useEffect(
    () =>
      client.on('call.broken_off', () => {
        if (client.state.calls.some(({ ringing }) => ringing)) return;
        showAlert(TEXTS.calls.brokenOff, TEXTS.calls.brokenOffText);
      }),
    [client],
  );
  return null;
}

/** A joined call has a place of its own for it. */
function RingingLineNotice() {
  const { useCallCallingState } = useCallStateHooks();
  return useCallCallingState() === CallingState.RINGING && <LineNotice />;
}

const takePress = () => true;

/** Whoever is typing goes on for a moment after the ring, and must not answer with the camera on. */
const TYPING_ON_MS = 1000;

/** A modal, so that a call also covers an open sheet, and neither keys nor a screen reader reach the chat under it. */
function Ringing() {
  const call = useCalls().find(({ ringing }) => ringing);
  const isUnasked = call && !call.isCreatedByMe;
  const isUnseen = useUnseen(call, isUnasked ? TYPING_ON_MS : undefined);
  const shield = isUnseen && <View style={StyleSheet.absoluteFill} />;
  if (!call) return shield;
  return (
    <Modal
      aria-label={TEXTS.calls.call}
      navigationBarTranslucent
      statusBarTranslucent
      onRequestClose={takePress}
    >
      <GestureHandlerRootView style={s.fill}>
        {/* Takes the focus, which would go to the first button: whoever was typing would decline with the next key. */}
        <SafeAreaView style={styles.overlay} tabIndex={-1} testID="call-overlay">
          <DravelCall key={call.cid} call={call}>
            <Hold />
            <View style={s.fill}>
              <RingingCallContent CallContent={InCall} />
              <View style={notices.column}>
                <RingingLineNotice />
                <DeviceNotice />
              </View>
              {shield}
            </View>
          </DravelCall>
        </SafeAreaView>
      </GestureHandlerRootView>
    </Modal>
  );
}

/** The screens under a call rest, and no question or back press stands in its way. */
function Hold() {
  useEffect(setAlertsAside, []);
  useEffect(restScreens, []);
  useEffect(() => onBackPress(takePress), []);
  return null;
}

const styles = StyleSheet.create({
  overlay: {
    flex: 1,
    backgroundColor: C.call,
    // A system's high contrast takes the colour of the buttons, but not of their icons: white would stand on white.
    forcedColorAdjust: 'none',
    outlineStyle: 'solid',
    outlineWidth: 0,
    // A second press on "Accept" would select the name that comes up around it.
    userSelect: 'none',
  } as ViewStyle,
});
