import { StyleSheet, View } from 'react-native';
import {
  CallContent,
  HangUpCallButton,
  ToggleAudioPublishingButton,
  ToggleVideoPublishingButton,
} from '../../call';
import { C } from '../ui/palette';
import { LineNotice } from './LineNotice';
import { SoundButton } from './SoundButton';

export function InCall() {
  return <CallContent CallControls={Controls} />;
}

function Controls() {
  return (
    <View style={styles.controls}>
      <View style={styles.aboveControls}>
        <LineNotice />
      </View>
      <SoundButton />
      <ToggleAudioPublishingButton />
      <ToggleVideoPublishingButton />
      <HangUpCallButton />
    </View>
  );
}

const styles = StyleSheet.create({
  // Over the picture and clear of the names at its edge. At the top it would cover one's own picture.
  aboveControls: {
    position: 'absolute',
    bottom: '100%',
    width: '100%',
    paddingHorizontal: 12,
    paddingBottom: 44,
    pointerEvents: 'none',
  },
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
