import { useEffect } from 'react';
import { Button, View } from 'react-native';
import {
  HostLivestream,
  LivestreamMediaControls,
  LivestreamScreenShareToggleButton,
  useCall,
  useCallStateHooks,
  ViewerLivestream,
  ViewerLivestreamTopView,
} from '../../call';
import { CallHost } from './shell/CallHost';
import type { HostProps } from './shell/signIn';

function MediaControls() {
  return (
    <View style={{ flexDirection: 'row' }}>
      <LivestreamScreenShareToggleButton />
      <LivestreamMediaControls />
    </View>
  );
}

function Studio() {
  const call = useCall();
  const { useCallSettings } = useCallStateHooks();
  const isLoaded = useCallSettings() !== undefined;
  useEffect(() => {
    if (isLoaded) void call?.join();
  }, [call, isLoaded]);
  return (
    <>
      <HostLivestream LivestreamMediaControls={MediaControls} />
      <Button color="black" onPress={() => call?.endCall()} title="End for all" />
    </>
  );
}

/** A livestream: the host's screen for whoever is given `members`, and a viewer's for the others. */
export default function Livestream(props: HostProps) {
  return (
    <CallHost {...props} type="livestream">
      {props.params.members ? (
        <Studio />
      ) : (
        <ViewerLivestream ViewerLivestreamTopView={ViewerLivestreamTopView} />
      )}
    </CallHost>
  );
}
