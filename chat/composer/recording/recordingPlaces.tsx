import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';
import { clamp } from '../../../common';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useStateStore } from '../../root/useStateStore';
import { primitives } from '../../theme/tokens/primitives';
import { useMicPositionContext } from '../MicPositionContext';
import type { audioRecorderSelector } from './recorderState';

export type RecorderPhase = ReturnType<typeof audioRecorderSelector>;

/** Above the input row. */
export function RecordingHeader({ micLocked, recordingStatus }: RecorderPhase) {
  const { AudioRecordingInProgress, AudioRecordingPreview } = useComponentsContext();
  if (recordingStatus === 'stopped') return <AudioRecordingPreview />;
  return micLocked ? <AudioRecordingInProgress /> : null;
}

/** In place of the text box. */
export function RecordingRow() {
  const { AudioRecorder } = useComponentsContext();
  const { asyncMessagesSlideToCancelDistance: distance } = useMessageInputContext();
  const { micPositionX } = useMicPositionContext();
  const fading = useAnimatedStyle(() => ({
    opacity: clamp(1 + micPositionX.get() / distance, 0, 1),
  }));
  return <AudioRecorder slideToCancelStyle={fading} />;
}

const selectHeight = ({ height }: { height: number }) => ({ height });

/** Over the composer's end. */
export function RecordingLock({ micLocked, recordingStatus }: RecorderPhase) {
  const { AudioRecordingLockIndicator } = useComponentsContext();
  const {
    asyncMessagesLockDistance: distance,
    messageInputFloating,
    messageInputHeightStore,
  } = useMessageInputContext();
  const { height } = useStateStore(messageInputHeightStore.store, selectHeight);
  const { micPositionY } = useMicPositionContext();
  // One that was kept while its chat was away, or an edit came first, has long been locked.
  const [isBroughtBack] = useState(recordingStatus === 'stopped');
  const rising = useAnimatedStyle(() => ({
    transform: [{ translateY: clamp(micPositionY.get(), -distance, 0) }],
  }));
  return (
    <View style={[styles.lockHolder, { bottom: messageInputFloating ? 0 : primitives.spacingMd }]}>
      {!isBroughtBack && (
        <AudioRecordingLockIndicator messageInputHeight={height} micLocked={micLocked} style={rising} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // The holder stays down at the send button, and must not take its presses.
  lockHolder: {
    end: primitives.spacingMd,
    padding: primitives.spacingXxs,
    pointerEvents: 'none',
    position: 'absolute',
  },
});
