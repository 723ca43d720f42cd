/*
 * Draws one card that plays a voice recording or a sound file, and leaves the playing to a player
 * object that useAttachmentPlayer finds for the item. usePlayback turns that player into the
 * values drawn here, so a press goes out to the player and comes back as a new draw. The two
 * buttons and the sound view share the same player, and while there is none, presses do nothing
 * and no sound view is mounted. A given indicator takes over the middle of the card, but the play
 * button and the title stay.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { isVoiceRecordingAttachment, type Message, type MessageAttachment } from '../../../clients/chat';
import { useLabelForTools } from '../../root/accessibility/useLabelForTools';
import { usePlayback } from '../../root/audio/useAudioPlayer';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { ProgressControl } from '../../ui/playback/ProgressControl';
import { PlayPauseButton, SpeedSettingsButton } from '../../ui/playback/playbackButtons';
import { SoundView } from '../../ui/playback/SoundView';
import { formatPlaybackTime, StableDurationLabel } from '../../ui/playback/StableDurationLabel';
import { WaveProgressBar } from '../../ui/playback/WaveProgressBar';
import { finePrint } from '../../ui/textStyles';
import { CARD_WIDTH, cardTitle } from '../cardStyles';
import { useAttachmentPlayer } from './useAttachmentPlayer';

export interface AudioAttachmentProps {
  containerStyle?: StyleProp<ViewStyle>;
  hideProgressBar?: boolean;
  /** Stands in place of the time, the bar and the speed button. */
  indicator?: ReactNode;
  /** It waits in the composer: its player goes away with it, and nothing is marked as played. */
  isPreview?: boolean;
  /**
   * The item goes whole, with its id, to handlePlaybackStarted as the attachment.
   */
  item: MessageAttachment & { id?: string };
  /**
   * Without a message the start of playback is simply allowed: handlePlaybackStarted is not asked,
   * and nothing can be marked as played.
   */
  message?: Message;
  /**
   * Off when left out, unlike showTitle, and an indicator hides the button even when this is set.
   */
  showSpeedSettings?: boolean;
  showTitle?: boolean;
  styles?: {
    /**
     * It comes after containerStyle in the style array, so it wins where both set the same
     * property.
     */
    container?: StyleProp<ViewStyle>;
    durationText?: StyleProp<TextStyle>;
    /**
     * The theme's own leftContainer is laid over this one, the reverse of the outer container,
     * where the caller has the last word.
     */
    leftContainer?: StyleProp<ViewStyle>;
    playPauseButton?: StyleProp<ViewStyle>;
    speedSettingsButton?: StyleProp<ViewStyle>;
  };
  testID?: string;
}

/** The player card of a voice message or a sound file. */
export function AudioAttachment(props: AudioAttachmentProps) {
  const { hideProgressBar, indicator, isPreview = false, item, showTitle = true, styles: given } = props;
  const styles = useStyles();
  const { t } = useTranslationContext();
  const cardLabel = useLabelForTools('audio-attachment-preview');
  // An aria-label on the title is read in place of its text, so a fixed one would keep the file's
  // name from a screen reader.
  const titleLabel = useLabelForTools('File Name');
  const { player, uri } = useAttachmentPlayer(props);
  // Position and duration are taken out before the rest is gathered in bar, so neither progress
  // bar gets them as props. What remains, isPlaying among it, is spread on whichever bar is drawn.
  const { currentPlaybackRate, duration, position, ...bar } = usePlayback(player, { temporary: isPreview });
  const isVoice = isVoiceRecordingAttachment(item);
  // The choice of bar goes by this data and not by isVoice: a recording with no waveform, or an
  // empty one, falls back to the plain ProgressControl.
  const waveformData = item.custom?.waveform_data;

  // The label counts down: a length of 45 at position 10 shows 35. At position 45 or beyond, the
  // difference is held at 0, and the fallback shows the full 45 again. A length of 0 stays 0. Any
  // falsy indicator, such as false or null, leaves the time and the bar in place.
  return (
    <View
      aria-label={cardLabel}
      role="group"
      style={[styles.card, props.containerStyle, given?.container]}
      testID={props.testID}
    >
      <View style={[styles.left, given?.leftContainer, styles.leftOfTheme]}>
        <PlayPauseButton
          aria-label={t('attachment.audio.playPause.accessibilityLabel', 'Play Pause Button')}
          containerStyle={given?.playPauseButton}
          isPlaying={bar.isPlaying}
          onPress={() => player?.toggle()}
        />
      </View>
      <View style={styles.centre}>
        {showTitle && (
          <Text aria-label={titleLabel} numberOfLines={1} style={styles.title}>
            {isVoice ? t('attachment.audio.voiceMessage.title', 'Voice Message') : item.title}
          </Text>
        )}
        {indicator || (
          <View style={styles.info}>
            <StableDurationLabel
              accessibilityLabel={t('progressControl.duration.accessibilityLabel', 'Progress Duration')}
              label={formatPlaybackTime(Math.max(duration - position, 0) || duration)}
              reserveLabel={formatPlaybackTime(duration)}
              style={[styles.time, given?.durationText]}
              visibleStyle={bar.isPlaying && styles.playing}
            />
            {!hideProgressBar && (
              <View style={styles.bar}>
                {waveformData?.length ? (
                  <WaveProgressBar {...bar} waveformData={waveformData} />
                ) : (
                  <ProgressControl {...bar} expandedTouchArea testID="progress-control" />
                )}
              </View>
            )}
          </View>
        )}
        {player && (
          <SoundView {...{ isVoice, player, uri }} paused={!bar.isPlaying} rate={currentPlaybackRate} />
        )}
      </View>
      {props.showSpeedSettings && !indicator && (
        <View style={styles.right}>
          <SpeedSettingsButton
            containerStyle={given?.speedSettingsButton}
            currentPlaybackRate={currentPlaybackRate}
            onPress={() => player?.changePlaybackRate()}
          />
        </View>
      )}
    </View>
  );
}

AudioAttachment.displayName = 'AudioAttachment{messageComposer{audioAttachment}}';

/**
 * With flex: 1 an item asks for no width of its own, so a row would squeeze it rather than wrap.
 * This minimum is what sends the bar to the next line once it no longer fits beside the time.
 */
const LEAST_BAR_WIDTH = 48;

/**
 * Theme slots are spread last in their styles, so they override the defaults above them. The slot
 * for the left side is a style of its own because it has to follow the caller's style in the
 * array.
 */
const useStyles = createStyles(({ audioAttachment: slot, messageComposer, semantics }) => ({
  card: {
    alignContent: 'center',
    alignItems: 'center',
    borderColor: semantics.borderCoreDefault,
    borderWidth: 1,
    flexDirection: 'row',
    // On a zoomed page the bar goes under the time, and the speed under both, before they squeeze it.
    flexWrap: 'wrap',
    gap: primitives.spacingXxs,
    maxWidth: '100%',
    padding: primitives.spacingXs,
    paddingEnd: primitives.spacingSm,
    width: CARD_WIDTH,
    ...slot.container,
  },
  left: { padding: primitives.spacingXxs },
  leftOfTheme: { ...slot.leftContainer },
  centre: {
    alignItems: 'flex-start',
    flex: 1,
    gap: primitives.spacingXxs,
    minWidth: LEAST_BAR_WIDTH,
    ...slot.centerContainer,
  },
  title: {
    ...cardTitle,
    color: semantics.textPrimary,
    ...messageComposer.fileAttachmentUploadPreview.filenameText,
  },
  info: {
    alignItems: 'center',
    alignSelf: 'stretch',
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: primitives.spacingXs,
    ...slot.audioInfo,
  },
  time: {
    ...finePrint,
    color: semantics.textSecondary,
    fontVariant: ['tabular-nums'],
    ...slot.progressDurationText,
  },
  // The accent itself cannot be read on an own bubble in the dark.
  playing: { color: semantics.chatWaveformBarPlaying },
  bar: { flex: 1, minWidth: LEAST_BAR_WIDTH, ...slot.progressControlContainer },
  right: { paddingStart: primitives.spacingXxs, ...slot.rightContainer },
}));
