import { useState } from 'react';
import { Button, Image, Text, View } from 'react-native';
import {
  CallContent,
  CallingState,
  HangUpCallButton,
  isInCall,
  Lobby,
  OwnCapability,
  ReactionsButton,
  ScreenShareToggleButton,
  ToggleAudioPublishingButton,
  useCall,
  useCallStateHooks,
  useLoopbackRecording,
  usePermissionNotification,
  usePermissionRequest,
  useScreenshot,
} from '../../call';
import { CallHost } from './shell/CallHost';
import type { HostProps } from './shell/signIn';

const ROW = {
  alignItems: 'center',
  flexDirection: 'row',
  justifyContent: 'space-evenly',
  padding: 8,
} as const;
const { SEND_AUDIO, SEND_VIDEO } = OwnCapability;

function Tool({ name, onPress }: { name: string; onPress: () => unknown }) {
  return <Button color="dimgray" onPress={onPress} title={name} />;
}

/** What the kit has a hook for, and no button. */
function Tools() {
  const call = useCall();
  const { useParticipants } = useCallStateHooks();
  const other = useParticipants().find(({ isLocalParticipant }) => !isLocalParticipant);
  const { startRecording } = useLoopbackRecording();
  const { takeScreenshot } = useScreenshot();
  const [recording, setRecording] = useState<string>();
  const [still, setStill] = useState<string | null>();
  return (
    <View style={ROW}>
      <Tool name="Ask" onPress={() => call?.requestPermissions({ permissions: [SEND_AUDIO, SEND_VIDEO] })} />
      <Tool
        name="Test"
        onPress={async () => setRecording((await startRecording({ maxDurationMs: 3000 }))?.uri)}
      />
      <Tool
        name="Still"
        onPress={async () => setStill(other && (await takeScreenshot(other, 'videoTrack')))}
      />
      {recording && <video aria-label="Recording" height={44} muted src={recording} />}
      {still && (
        <Image aria-label="Still picture" source={{ uri: still }} style={{ height: 44, width: 78 }} />
      )}
    </View>
  );
}

function Controls() {
  return (
    <View>
      <Tools />
      <View style={ROW}>
        <ToggleAudioPublishingButton />
        <ReactionsButton />
        <ScreenShareToggleButton />
        <HangUpCallButton />
      </View>
    </View>
  );
}

function Room() {
  const { useCallCallingState } = useCallStateHooks();
  const callingState = useCallCallingState();
  usePermissionRequest();
  usePermissionNotification({
    permission: SEND_AUDIO,
    messageApproved: 'You may speak.',
    messageRevoked: 'You may not speak.',
  });
  if (callingState === CallingState.LEFT) return <Text>You have left.</Text>;
  return isInCall(callingState) ? <CallContent CallControls={Controls} /> : <Lobby />;
}

/** A call that does not ring: its lobby, then the call with the controls that the app does not show. */
export default function Meeting(props: HostProps) {
  return (
    <CallHost {...props} type="default">
      <Room />
    </CallHost>
  );
}
