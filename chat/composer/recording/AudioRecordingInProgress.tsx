import { memo } from 'react';
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { formatPlaybackTime } from '../../ui/playback/StableDurationLabel';
import { barHeightOf, WaveformBars } from '../../ui/playback/WaveProgressBar';
import { row } from '../look';
import type { AudioRecorderState } from './AudioRecorderManager';
import { headerRow, ICON_SIZE, iconAndTime, runningTime } from './look';
import { useRecorderState } from './recorderState';

export interface AudioRecordingWaveformProps {
  /** How many of the latest values are drawn; without it, all. */
  maxDataPointsDrawn?: number;
  waveformData: number[];
}

/** The waveform as it grows. Where it has no room, the oldest bars are cut off. */
export function AudioRecordingWaveform({
  maxDataPointsDrawn = 0,
  waveformData,
}: AudioRecordingWaveformProps) {
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  return (
    <View style={styles.waveform} testID="audio-recording-waveform">
      <WaveformBars
        color={semantics.chatWaveformBar}
        heights={waveformData.slice(-maxDataPointsDrawn).map((value) => barHeightOf(Math.min(1, value)))}
        waveformStyle={messageComposer.audioRecordingWaveform.waveform}
      />
    </View>
  );
}

AudioRecordingWaveform.displayName = 'AudioRecordingWaveform{messageComposer}';

type Inputs = AudioRecordingWaveformProps & Pick<AudioRecorderState, 'duration'>;

export type AudioRecordingInProgressProps = Partial<Inputs>;

const selectState = ({ duration, waveformData }: AudioRecorderState) => ({ duration, waveformData });

/** Stands above the controls while a locked recording runs. */
export function AudioRecordingInProgress(props: AudioRecordingInProgressProps) {
  return <AudioRecordingInProgressWithContext {...withInputs(useRecorderState(selectState), props)} />;
}

AudioRecordingInProgress.displayName = 'AudioRecordingInProgress{messageComposer}';

const AudioRecordingInProgressWithContext = memo(function AudioRecordingInProgressWithContext({
  duration,
  maxDataPointsDrawn = 60,
  waveformData,
}: Inputs) {
  const styles = useStyles();
  const { accentError } = useTheme().theme.semantics;
  const { AudioRecordingWaveform: Waveform, icons } = useComponentsContext();
  return (
    <View style={styles.header}>
      <View style={iconAndTime}>
        <icons.Mic {...ICON_SIZE} stroke={accentError} />
        {duration > 0 && <Text style={styles.time}>{formatPlaybackTime(duration)}</Text>}
      </View>
      <Waveform maxDataPointsDrawn={maxDataPointsDrawn} waveformData={waveformData} />
    </View>
  );
});

const useStyles = createStyles(
  ({ messageComposer: { audioRecordingInProgress, audioRecordingWaveform }, semantics }) => ({
    header: { ...headerRow, ...audioRecordingInProgress.container },
    time: { ...runningTime, color: semantics.textPrimary, ...audioRecordingInProgress.durationText },
    waveform: {
      ...row,
      flex: 1,
      justifyContent: 'flex-end',
      overflow: 'hidden',
      ...audioRecordingWaveform.container,
    },
  }),
);
