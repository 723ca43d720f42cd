/*
 * Lets a viewer control the stream by touch: a press on the picture brings the controls back, a
 * large button covers and uncovers the picture, and a bar at the bottom mutes the sound, hides
 * itself or leaves. The bar and the large button come and go separately, the bar by a press and
 * the button by a timer. Whether the picture is paused is known to this component alone. The mute
 * also acts on the speaker of `callManager`, which is shared, and so it has to be taken back when
 * the call is over.
 */
import { useEffect, useReducer, useState } from 'react';
import { Pressable, View, type ViewProps } from 'react-native';
import { callManager } from '../../../providers/audio/callManager';
import { useCall } from '../../../providers/bindings/contexts';
import { useI18n } from '../../../providers/i18n/I18nContext';
import { IconWrapper } from '../../../providers/icons/IconWrapper';
import { Maximize, PauseIcon, PlayIcon, VolumeOff, VolumeOn } from '../../../providers/icons/icons';
import { createStyles } from '../../../providers/theme/createStyles';
import { Z_INDEX } from '../../../providers/theme/stacking';
import { useTheme } from '../../../providers/theme/ThemeContext';
import { CENTRED, COVER, common, square, useMeasuredSize } from '../../shared/layout';
import { onCallOver } from '../../shared/onCallOver';
import { perCall } from '../../shared/perCall';
import type { Piece } from '../../shared/piece';
import { Touchable } from '../../shared/Touchable';
import { DurationBadge, FollowerCount, type FollowerCountProps, LiveIndicator } from '../badges';
import { AT_END, AT_START, barAt } from '../barStyles';
import { SquareButton } from '../SquareButton';
import {
  ViewerLeaveStreamButton as DefaultLeaveButton,
  type ViewerLeaveStreamButtonProps,
} from './ViewerLeaveStreamButton';

/**
 * Counted from the latest touch, as each one starts the time anew.
 */
const HIDE_AFTER_MS = 3000;

export interface ViewerLivestreamControlsProps
  extends FollowerCountProps,
    ViewerLeaveStreamButtonProps,
    Pick<ViewProps, 'onLayout'> {
  ViewerLeaveStreamButton?: Piece<ViewerLeaveStreamButtonProps>;
}

/** What a viewer can touch: the picture itself, a button that pauses it, and the bottom bar. */
export const ViewerLivestreamControls = perCall(function ViewerLivestreamControls({
  humanizeParticipantCount,
  onLayout,
  onLeaveStreamHandler,
  ViewerLeaveStreamButton = DefaultLeaveButton,
}: ViewerLivestreamControlsProps) {
  const styles = useStyles();
  const { t } = useI18n();
  const [isBarShown, setBarShown] = useState(true);
  const [isPlaying, setPlaying] = useState(true);
  const [isPlayButtonShown, showPlayButton] = useShownForAWhile();
  const [isMuted, toggleMute] = useSpeakerMute();
  // Measured on the inner row of buttons and used as the least width of the area around it. There
  // is no least width until the row has been laid out.
  const [buttons, onButtonsLayout] = useMeasuredSize();

  // The picture and the free parts of the bar both call this, so a press between the bar's buttons
  // brings the play button back too.
  function wake() {
    showPlayButton();
    setBarShown(true);
  }

  // Showing the button again restarts its three seconds, so it does not vanish right after the
  // press with its new icon unseen.
  function togglePlaying() {
    setPlaying(!isPlaying);
    showPlayButton();
  }

  // While paused, the whole layer rises, so that the blackout covers a floating camera too. The
  // blackout itself takes no touches: a press on the black area goes through to the picture's
  // `Pressable` and wakes the controls.
  return (
    <View style={[COVER, !isPlaying && styles.overCamera]}>
      <Pressable aria-label={t('Show controls')} onPress={wake} role="button" style={COVER} />
      {!isPlaying && <View style={styles.blackout} />}
      {isPlayButtonShown && <PlayButton isPlaying={isPlaying} onPress={togglePlaying} />}
      {isBarShown && (
        <Pressable accessible={false} focusable={false} onLayout={onLayout} onPress={wake} style={styles.bar}>
          <View style={styles.left}>
            <View style={common.row}>
              <LiveIndicator />
              <FollowerCount humanizeParticipantCount={humanizeParticipantCount} />
            </View>
          </View>
          <DurationBadge mode="viewer" />
          {/* Its share of a narrow bar is less than the buttons take, and they would cover a long running time. */}
          <View style={[{ minWidth: buttons?.width }, styles.right]}>
            <View onLayout={onButtonsLayout} style={styles.buttons}>
              <SquareButton
                Icon={isMuted ? VolumeOff : VolumeOn}
                name={isMuted ? 'Turn sound on' : 'Turn sound off'}
                onPress={toggleMute}
                style={styles.button}
              />
              <SquareButton
                Icon={Maximize}
                name="Hide controls"
                onPress={() => setBarShown(false)}
                style={styles.button}
              />
              {ViewerLeaveStreamButton && (
                <ViewerLeaveStreamButton onLeaveStreamHandler={onLeaveStreamHandler} />
              )}
            </View>
          </View>
        </Pressable>
      )}
    </View>
  );
});

/** Pausing only covers the picture: the stream and its sound go on. */
function PlayButton({ isPlaying, onPress }: { isPlaying: boolean; onPress: () => void }) {
  const { colors, variants } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  // The icon and the label tell what a press will do, not what the stream is doing now.
  const Icon = isPlaying ? PauseIcon : PlayIcon;
  return (
    <View style={styles.playLayer}>
      <Touchable aria-label={t(isPlaying ? 'Pause' : 'Play')} onPress={onPress} style={styles.playButton}>
        <IconWrapper>
          <Icon color={colors.iconPrimary} size={3 * variants.iconSizes.lg} />
        </IconWrapper>
      </Touchable>
    </View>
  );
}

/** Shown at first, and for a while after each call of the function. */
function useShownForAWhile() {
  // `showing` counts the calls, and `lastHidden` is the count for which the time last ran out.
  // They start as 1 and 0, which differ, so the button is shown. After three seconds `lastHidden`
  // becomes 1 and the button hides; the next call makes `showing` 2, and it is back in that same
  // render.
  const [showing, show] = useReducer((count: number) => count + 1, 1);
  const [lastHidden, setLastHidden] = useState(0);
  useEffect(() => {
    // `setTimeout` hands `showing` to the setter, so the timer hides the count it was started for.
    // A newer call clears the older timer first, which would otherwise run on without need.
    const timer = setTimeout(setLastHidden, HIDE_AFTER_MS, showing);
    return () => clearTimeout(timer);
  }, [showing]);
  return [showing !== lastHidden, show] as const;
}

function useSpeakerMute() {
  const [isMuted, setMuted] = useState(false);
  const call = useCall();
  // This also runs at mounting, so the speaker is set to unmuted even if it was muted before. What
  // `setMute` returns is passed to React as the result of the effect.
  useEffect(() => callManager.speaker.setMute(isMuted), [isMuted]);
  // The screen and its audio session may outlast the call, and the next call may ring above them.
  useEffect(() => {
    // The speaker is set directly because the state reaches it only by a later effect, which does
    // not run if the controls disappear with the call. The state is set as well, or the button
    // would still offer to turn the sound on.
    function unmute() {
      callManager.speaker.setMute(false);
      setMuted(false);
    }
    return call && onCallOver(call, { ended: unmute, left: unmute });
  }, [call]);
  return [isMuted, () => setMuted(!isMuted)] as const;
}

/**
 * The blackout lies one step beneath the layer of the play button. That layer fills the screen
 * too, but with `box-none` it takes touches only on the button, so the picture around it can still
 * be pressed.
 */
const useStyles = createStyles((theme) => {
  const { variants, viewerLivestreamControls: slot } = theme;
  return {
    // A camera that floats over a shared screen is above the controls, so that it can be dragged.
    overCamera: { zIndex: Z_INDEX.IN_MIDDLE },
    blackout: { ...COVER, backgroundColor: 'black', pointerEvents: 'none', zIndex: Z_INDEX.IN_FRONT - 1 },
    playLayer: { ...COVER, ...CENTRED, pointerEvents: 'box-none', zIndex: Z_INDEX.IN_FRONT },
    playButton: { ...square(200), zIndex: Z_INDEX.IN_FRONT + 1 },
    bar: { ...barAt('bottom', theme), justifyContent: 'center', ...slot.container },
    left: { ...AT_START, justifyContent: 'center', ...slot.leftElement },
    right: { ...AT_END, ...slot.rightElement },
    buttons: { flexDirection: 'row', gap: variants.spacingSizes.sm, paddingStart: variants.spacingSizes.sm },
    button: { borderRadius: variants.borderRadiusSizes.sm, zIndex: Z_INDEX.IN_FRONT },
  };
});
