import { Pressable, View } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAudioPlayer, usePlayback } from '../../root/audio/useAudioPlayer';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { SoundView } from '../../ui/playback/SoundView';
import { formatPlaybackTime, StableDurationLabel } from '../../ui/playback/StableDurationLabel';
import { WaveProgressBar } from '../../ui/playback/WaveProgressBar';
import type { AudioRecorderState } from './AudioRecorderManager';
import { headerRow, ICON_SIZE, iconAndTime, runningTime } from './look';
import { useRecorderState } from './recorderState';
import { addressOf, formatOf } from './voiceAttachment';

// As a padding that takes no room, because a browser knows no hit slop.
const HIT_SLOP = { margin: -15, padding: 15 };

const selectState = ({ duration, recording, waveformData }: AudioRecorderState) => ({
  duration,
  recording,
  waveformData,
});

/** Plays a stopped recording to its speaker, before it is sent or deleted. */
export function AudioRecordingPreview() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { messageComposer, semantics } = useTheme().theme;
  const { pauseIcon, playIcon } = messageComposer.audioRecordingPreview;
  const { Pause, Play } = useComponentsContext().icons;
  const label = useA11yLabel('messageInput.audioRecorder.playPause.accessibilityLabel');
  const recorded = useRecorderState(selectState);
  const uri = addressOf(recorded.recording);
  const player = useAudioPlayer({
    duration: recorded.duration / 1000,
    mimeType: formatOf(recorded.recording).mimeType,
    previewVoiceRecording: false,
    type: 'voiceRecording',
    uri,
  });
  const { currentPlaybackRate, duration, isPlaying, onEndDrag, onStartDrag, position, progress } =
    usePlayback(player, { temporary: true });
  const icon = { ...ICON_SIZE, fill: semantics.textPrimary };

  return (
    <View style={styles.header} testID="audio-recording-preview">
      <View style={styles.info}>
        <Pressable aria-label={label} onPress={() => player?.toggle()} role="button" style={HIT_SLOP}>
          {isPlaying ? <Pause {...icon} {...pauseIcon} /> : <Play {...icon} {...playIcon} />}
        </Pressable>
        <StableDurationLabel
          accessibilityLabel={t('progressControl.duration.accessibilityLabel', 'Progress Duration')}
          label={formatPlaybackTime(position || duration)}
          reserveLabel={formatPlaybackTime(duration)}
          style={styles.time}
          visibleStyle={isPlaying && styles.playing}
        />
      </View>
      <View style={styles.bar}>
        <WaveProgressBar
          {...{ isPlaying, onEndDrag, onStartDrag, progress }}
          waveformData={recorded.waveformData}
        />
      </View>
      {player && uri && (
        <SoundView isVoice paused={!isPlaying} player={player} rate={currentPlaybackRate} uri={uri} />
      )}
    </View>
  );
}

AudioRecordingPreview.displayName = 'AudioRecordingPreview{messageComposer}';

const useStyles = createStyles(({ messageComposer: { audioRecordingPreview: slot }, semantics }) => ({
  header: { ...headerRow, ...slot.container },
  info: { ...iconAndTime, ...slot.infoContainer },
  time: { ...runningTime, color: semantics.textPrimary, ...slot.currentTime },
  playing: { color: semantics.accentPrimary },
  bar: { flex: 1, ...slot.progressBar },
}));
