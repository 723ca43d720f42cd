/*
 * Renders the strip on a participant's tile in one of two forms. A screen share gets an icon and a
 * sentence about who is sharing; any other tile gets the name with marks for muted devices, paused
 * video and pins, and a speech indicator. The marks are worked out from the participant on each
 * render, and the one action here is removing a local pin through the call.
 */
import { ActivityIndicator, Pressable, Text, View, type ViewStyle } from 'react-native';
import type { VideoTrackKind } from '../../../clients/call';
import { type CallParticipant, hasAudio, hasPausedTrack, hasVideo } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';
import { useIsAudioConnecting, useIsVideoConnecting } from '../../providers/bindings/participantHooks';
import { useI18n } from '../../providers/i18n/I18nContext';
import type { Icon } from '../../providers/icons/drawIcon';
import {
  BadNetwork,
  MicOff,
  PinVertical,
  ScreenShareIndicator,
  VideoSlash,
} from '../../providers/icons/icons';
import { ComponentTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { useTheme } from '../../providers/theme/ThemeContext';
import { square } from '../shared/layout';
import { SpeechIndicator } from './SpeechIndicator';

export interface ParticipantLabelProps {
  participant: CallParticipant;
  /**
   * Without a track type the name form is shown, and the mark for paused video is left out because
   * there is no track to ask about.
   */
  trackType?: VideoTrackKind;
}

/** Says whom a tile shows, and what they have switched off. */
export function ParticipantLabel(props: ParticipantLabelProps) {
  // Two components instead of one with branches, since each form calls its own set of hooks and
  // hooks must run in the same order on every render.
  return props.trackType === 'screenShareTrack' ? <SharingLabel {...props} /> : <NameLabel {...props} />;
}

/**
 * The local user is addressed directly. For others `??` falls back to the user id only when the
 * name is null or undefined, so an empty name stays empty.
 */
function SharingLabel({ participant: { isLocalParticipant, name, userId } }: ParticipantLabelProps) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  return (
    <View style={styles.container} testID={ComponentTestIds.PARTICIPANT_SCREEN_SHARING}>
      <View style={styles.screenShare}>
        <ScreenShareIndicator color={colors.iconPrimary} />
      </View>
      <Text numberOfLines={1} style={styles.sharingText}>
        {isLocalParticipant
          ? t('You are sharing your screen')
          : t('{{ userName }} is sharing their screen', { userName: name ?? userId })}
      </Text>
    </View>
  );
}

function NameLabel({ participant, trackType }: ParticipantLabelProps) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  // Either connection is enough to show the spinner, and both together still show just one.
  const isAudioConnecting = useIsAudioConnecting(participant);
  const isVideoConnecting = useIsVideoConnecting(participant);
  // `pin` decides between three outcomes: no pin shows nothing, a local pin shows a button that
  // removes it, and any other pin shows a plain mark that cannot be pressed. The speech indicator
  // needs audio as well as the dominant speaker flag, so a muted participant never shows as
  // speaking. Comparing with `true` turns an undefined flag into false.
  const { isDominantSpeaker, isLocalParticipant, name, pin, userId } = participant;
  return (
    <View style={styles.container}>
      <View style={styles.row}>
        {(isAudioConnecting || isVideoConnecting) && (
          <ActivityIndicator aria-label={t('Connecting')} color={colors.iconPrimary} style={styles.spinner} />
        )}
        <Text numberOfLines={1} style={styles.name}>
          {isLocalParticipant ? t('You') : (name ?? userId)}
        </Text>
        {!hasAudio(participant) && (
          <Mark Icon={MicOff} name={t('Microphone off')} style={styles.audioMuted} />
        )}
        {!hasVideo(participant) && (
          <Mark Icon={VideoSlash} name={t('Camera off')} style={styles.videoMuted} />
        )}
        {trackType && hasPausedTrack(participant, trackType) && (
          <Mark Icon={BadNetwork} name={t('Video paused')} style={styles.videoMuted} />
        )}
        {pin?.isLocalPin && <Unpin sessionId={participant.sessionId} />}
        {pin && !pin.isLocalPin && <Mark Icon={PinVertical} name={t('Pinned')} style={styles.pin} />}
        <View style={styles.speech}>
          <SpeechIndicator isSpeaking={hasAudio(participant) && isDominantSpeaker === true} />
        </View>
      </View>
    </View>
  );
}

/**
 * The icon alone says nothing to a screen reader. `accessible` with the label and the image role
 * makes the wrapper one element that is read out by `name`, so callers pass translated text.
 */
function Mark({ Icon, name, style }: { Icon: Icon; name: string; style: ViewStyle }) {
  const { colors, variants } = useTheme().theme;
  return (
    <View accessible aria-label={name} role="img" style={style}>
      <Icon color={colors.iconPrimary} size={variants.iconSizes.sm} />
    </View>
  );
}

/**
 * Works by session id, not user id, because the same user can be in a call with more than one
 * session. When there is no call, a press does nothing.
 */
function Unpin({ sessionId }: { sessionId: string }) {
  const { colors, variants } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  return (
    <Pressable
      aria-label={t('Unpin')}
      onPress={() => call?.unpin(sessionId)}
      role="button"
      style={styles.pin}
    >
      <PinVertical color={colors.iconPrimary} size={variants.iconSizes.sm} />
    </Pressable>
  );
}

const useStyles = createStyles(({ colors, participantLabel: slot, typefaces, variants }) => {
  const { sm, xs } = variants.spacingSizes;
  // `as const` keeps values such as '400' as literal types. As a plain object declared outside the
  // style sheet, they would widen to `string`, which React Native's text styles do not accept.
  const text = {
    color: colors.textPrimary,
    flexShrink: 1,
    fontSize: 13,
    fontWeight: '400',
    marginTop: 3,
  } as const;
  // The shared base of all the marks and of the unpin button. `marginStart` follows the writing
  // direction, so the gap stays on the side facing the name in right-to-left layouts too.
  const mark = { justifyContent: 'center', marginStart: xs } as const;
  // Order matters in the spreads: the slot comes after the base, so the theme has the last word.
  // In `sharingText` the caption typeface stands between them and replaces whatever it shares with
  // `text`, such as a font size, while `name` keeps the base of 13 unless its slot changes it.
  return {
    container: {
      alignItems: 'center',
      backgroundColor: colors.sheetOverlay,
      borderTopEndRadius: 5,
      flexDirection: 'row',
      flexShrink: 1,
      marginBottom: -2,
      maxHeight: 30,
      padding: sm,
      zIndex: Z_INDEX.IN_FRONT,
      ...slot.container,
    },
    row: { flexDirection: 'row', flexShrink: 1 },
    spinner: { justifyContent: 'center', marginEnd: sm },
    name: { ...text, ...slot.userNameLabel },
    sharingText: { ...text, ...typefaces.caption, ...slot.userNameLabel },
    screenShare: {
      ...square(variants.iconSizes.md),
      justifyContent: 'center',
      marginEnd: sm,
      ...slot.screenShareIconContainer,
    },
    audioMuted: { ...mark, ...slot.audioMutedIconContainer },
    videoMuted: { ...mark, ...slot.videoMutedIconContainer },
    pin: { ...mark, ...slot.pinIconContainer },
    speech: { marginStart: sm },
  };
});
