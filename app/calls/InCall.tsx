import { StyleSheet, View } from 'react-native';
import {
  CallContent,
  HangUpCallButton,
  ToggleAudioPublishingButton,
  ToggleVideoPublishingButton,
} from '../../call';
import { C } from '../ui/palette';
import { SoundButton } from './SoundButton';

export function InCall() {
  return <CallContent CallControls={Controls} />;
}

function Controls() {
  return (
    <View style={styles.controls}>
      <SoundButton />
      <ToggleAudioPublishingButton />
      <ToggleVideoPublishingButton />
      <HangUpCallButton />
    </View>
  );
}

const styles = StyleSheet.create({
  controls: {
    flexDirection: 'row',
    // On a zoomed page the last button, which hangs up, would stand beyond the screen's edge.
    flexWrap: 'wrap',
    rowGap: 12,
    alignItems: 'center',
    justifyContent: 'space-evenly',
    paddingVertical: 16,
    backgroundColor: C.call,
  },
});
