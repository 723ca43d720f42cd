/*
 * Lays out the screen before a call: headings and the user's own picture, then the device
 * controls, then the footer with the join button. The connected user and the call's video setting
 * decide which parts of the upper half appear. `OwnPicture` switches between avatar and camera
 * preview, while the join itself is left to the button that is passed down through the footer.
 */
import { useMemo } from 'react';
import { Text, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useConnectedUser } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { createStyles } from '../../providers/theme/createStyles';
import { LobbyControls as DefaultControls } from '../controls/bars';
import { useIsVideoEnabled } from '../controls/deviceSwitches';
import { Avatar } from '../participant/Avatar';
import { LobbyCameraPreview } from '../ringing/LobbyCameraPreview';
import { CENTRED, clearOfInsets } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { JoinCallButton as DefaultJoinButton } from './JoinCallButton';
import { LobbyFooter as DefaultFooter, type LobbyFooterProps } from './LobbyFooter';

/**
 * For the replaceable pieces `undefined` and `null` differ: leaving one out brings in the default,
 * since parameter defaults apply to `undefined` only, while `null` removes the piece.
 */
export interface LobbyProps extends Pick<LobbyFooterProps, 'onJoinCallHandler'> {
  JoinCallButton?: LobbyFooterProps['JoinCallButton'];
  /**
   * Lowers the video box from 50% to 40% of the container's height. With 300 points to share, that
   * is 120 instead of 150.
   */
  landscape?: boolean;
  LobbyControls?: Piece;
  LobbyFooter?: Piece<LobbyFooterProps>;
}

/** Where the user sets up camera and microphone before joining. What follows the join is the caller's to show. */
export function Lobby({
  JoinCallButton = DefaultJoinButton,
  landscape = false,
  LobbyControls = DefaultControls,
  LobbyFooter = DefaultFooter,
  onJoinCallHandler,
}: LobbyProps) {
  const styles = useStyles();
  const { t } = useI18n();
  // Without a connected user the headings and the video box are left out, but the controls and the
  // footer still render.
  const user = useConnectedUser();
  // Turns false when video is disabled for the call, even while the lobby is open. `OwnPicture`
  // then unmounts, and the camera preview with it.
  const isVideoEnabled = useIsVideoEnabled();
  return (
    <View style={styles.container}>
      {user && (
        <>
          <Text style={styles.heading}>{t('Before joining')}</Text>
          <Text style={styles.subHeading}>{t('Setup your audio and video')}</Text>
          {isVideoEnabled && (
            <View style={[{ height: landscape ? '40%' : '50%' }, styles.videoBox]}>
              <OwnPicture {...user} />
            </View>
          )}
        </>
      )}
      {LobbyControls && <LobbyControls />}
      {LobbyFooter && <LobbyFooter JoinCallButton={JoinCallButton} onJoinCallHandler={onJoinCallHandler} />}
    </View>
  );
}

/**
 * A component of its own, so the camera state is read only while there is a box to show it in. The
 * name tag uses `||`, so an empty name falls back to the id just as a missing one does.
 */
function OwnPicture({ id, image, name }: { id: string; image?: string; name?: string }) {
  const styles = useStyles();
  const { useCameraState } = useCallStateHooks();
  const { optimisticIsMute: isCameraOff } = useCameraState();
  // Renames `id` to the `userId` that `Avatar` expects. The memo keeps the same object until one
  // of the three values changes, so other renders do not hand `Avatar` a new participant.
  const participant = useMemo(() => ({ image, name, userId: id }), [id, image, name]);
  return (
    <>
      {isCameraOff ? (
        <View style={styles.avatar}>
          <Avatar participant={participant} />
        </View>
      ) : (
        <LobbyCameraPreview objectFit="cover" />
      )}
      <View style={styles.nameTag}>
        <Text numberOfLines={1} style={styles.name}>
          {name || id}
        </Text>
      </View>
    </>
  );
}

const useStyles = createStyles((theme) => {
  const { colors, lobby: slot, typefaces, variants } = theme;
  // The left and right paddings are written after `clearOfInsets`, so they win over any it sets.
  // Each adds the inset to the normal spacing: an inset of 40 and a spacing of 8 give 48. The
  // theme's slots come last in every style and can override all of this.
  const { borderRadiusSizes, insets, spacingSizes } = variants;
  return {
    container: {
      ...clearOfInsets(theme),
      backgroundColor: colors.sheetPrimary,
      flex: 1,
      justifyContent: 'center',
      paddingLeft: insets.left + spacingSizes.sm,
      paddingRight: insets.right + spacingSizes.sm,
      ...slot.container,
    },
    heading: {
      color: colors.textPrimary,
      marginBottom: spacingSizes.xs,
      textAlign: 'center',
      ...typefaces.heading5,
      ...slot.heading,
    },
    subHeading: {
      color: colors.textSecondary,
      marginBottom: spacingSizes.md,
      textAlign: 'center',
      ...slot.subHeading,
    },
    videoBox: {
      backgroundColor: colors.sheetTertiary,
      borderRadius: borderRadiusSizes.md,
      // A phone that lies on its side has less room than that, and would lose half of the join button.
      flexShrink: 1,
      justifyContent: 'flex-end',
      overflow: 'hidden',
      ...slot.videoContainer,
    },
    avatar: { ...CENTRED, flex: 1, ...slot.avatarContainer },
    nameTag: {
      alignSelf: 'flex-start',
      backgroundColor: colors.sheetOverlay,
      borderTopEndRadius: borderRadiusSizes.sm,
      flexDirection: 'row',
      maxWidth: '100%',
      padding: spacingSizes.sm,
      ...slot.participantStatusContainer,
    },
    name: { color: colors.textPrimary, flexShrink: 1, ...typefaces.caption, ...slot.userNameLabel },
  };
});
