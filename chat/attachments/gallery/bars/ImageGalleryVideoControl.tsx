/*
 * Draws the playback controls for one video in the gallery and passes what the user does on to
 * that video's player. The player's state flows one way into the button, the time label, the
 * progress bar and the speed button; presses and drags call the player, and the result comes back
 * through the same state. A drag is a pair of calls: its start notes whether the video was playing
 * and pauses it, and its end seeks and perhaps resumes. A video that has failed gets no controls.
 */
import { memo, useRef } from 'react';
import { View } from 'react-native';
import { useComponentsContext } from '../../../root/components/ComponentsContext';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { useStateStore } from '../../../root/useStateStore';
import { createStyles } from '../../../theme/createStyles';
import { useTheme } from '../../../theme/ThemeContext';
import { primitives } from '../../../theme/tokens/primitives';
import type { IconProps } from '../../../ui/icons/IconProps';
import { ProgressControl } from '../../../ui/playback/ProgressControl';
import { SpeedSettingsButton } from '../../../ui/playback/playbackButtons';
import { formatPlaybackTime, StableDurationLabel } from '../../../ui/playback/StableDurationLabel';
import { smallText } from '../../../ui/textStyles';
import type { GalleryVideoPlayerState } from '../GalleryVideoPlayer';
import { useImageGalleryVideoPlayer } from '../ImageGalleryContext';
import { BarButton } from './bar';

export interface ImageGalleryVideoControlProps {
  /** The id of the gallery's asset. */
  attachmentId: string;
}

// A video that has ended runs on from its beginning for a moment before it is stopped.
const BEGINNING_MS = 100;

const selectAll = (state: GalleryVideoPlayerState) => state;

/**
 * The name picks the icon from the components context. The stroke is taken out of the props and
 * not passed on, and the fill comes after the spread, so it replaces one that the caller gives.
 */
function Mark({ name, stroke, ...icon }: IconProps & { name: 'Pause' | 'Play' }) {
  const Icon = useComponentsContext().icons[name];
  return <Icon {...icon} fill={useTheme().theme.semantics.textSecondary} />;
}

/**
 * Both marks are defined once, outside the control. Made anew in each draw, they would be new
 * component types, and React would remount the icon every time.
 */
const PauseMark = (icon: IconProps) => <Mark {...icon} name="Pause" />;
const PlayMark = (icon: IconProps) => <Mark {...icon} name="Play" />;

/** Play and pause, the time, seeking and speed. A video that stands at its beginning shows its length. */
export const ImageGalleryVideoControl = memo(function ImageGalleryVideoControl({
  attachmentId,
}: ImageGalleryVideoControlProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const player = useImageGalleryVideoPlayer({ id: attachmentId });
  const { currentPlaybackRate, duration, hasFailed, isPlaying, progress } = useStateStore(
    player.state,
    selectAll,
  );
  // Carries the answer from the start of a drag to its end. The state can't give it by then,
  // because the drag itself has paused the video; a ref also changes without a redraw.
  const wasPlaying = useRef(false);
  // This return must stay below the hooks, which have to run in the same order in each draw.
  if (hasFailed) return null;
  // Progress is a fraction of the duration: 0.25 of 60000 ms is 15000 ms. At 0.001 it is 60 ms,
  // within BEGINNING_MS, so a paused video shows its full length, and a playing one its elapsed
  // time.
  const elapsed = progress * duration;

  const handlePlayPause = () => player.toggle();
  const onSpeedChangeHandler = () => player.changePlaybackRate();

  function onStartDrag() {
    // Has to be read before the pause below, or it would not tell whether the video was playing.
    wasPlaying.current = player.isPlaying;
    player.pause();
  }

  function onEndDrag(fraction: number) {
    // The drag ends with a fraction, while the player seeks by time: 0.5 of 60000 is 30000.
    // Seeking comes before playing, so that playback goes on from the new place.
    player.seek(fraction * duration);
    // A video that was paused before the drag stays paused at its new place.
    if (wasPlaying.current) player.play();
  }

  return (
    <View style={styles.container}>
      <View style={styles.left}>
        <BarButton
          accessibilityLabelKey="imageGallery.videoControl.playPause.accessibilityLabel"
          LeadingIcon={isPlaying ? PauseMark : PlayMark}
          onPress={handlePlayPause}
          testID="image-gallery-play-pause-button"
        />
        <StableDurationLabel
          accessibilityLabel={t('progressControl.duration.accessibilityLabel', 'Progress Duration')}
          label={formatPlaybackTime(isPlaying || elapsed > BEGINNING_MS ? elapsed : duration)}
          reserveLabel={formatPlaybackTime(duration)}
          style={styles.time}
        />
      </View>
      <View style={styles.progress}>
        <ProgressControl
          expandedTouchArea
          isPlaying={isPlaying}
          onEndDrag={onEndDrag}
          onStartDrag={onStartDrag}
          progress={progress}
          testID="progress-control"
        />
      </View>
      <SpeedSettingsButton currentPlaybackRate={currentPlaybackRate} onPress={onSpeedChangeHandler} />
    </View>
  );
});

ImageGalleryVideoControl.displayName = 'ImageGalleryVideoControl{imageGallery{videoControl}}';

/**
 * The progress bar takes the width that the other parts leave. Digits of equal width keep the time
 * from jittering as it runs.
 */
const useStyles = createStyles(({ imageGallery: { videoControl }, semantics }) => ({
  container: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingMd,
    justifyContent: 'space-evenly',
    paddingHorizontal: primitives.spacingXs,
    paddingTop: primitives.spacingXs,
    ...videoControl.container,
  },
  left: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingXxs,
    ...videoControl.leftContainer,
  },
  progress: { flex: 1, ...videoControl.progressContainer },
  time: {
    ...smallText,
    color: semantics.textPrimary,
    fontVariant: ['tabular-nums'],
    ...videoControl.durationTextStyle,
  },
}));
