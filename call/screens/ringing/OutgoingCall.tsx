/*
 * Draws the ringing call for the caller in two layers: names, text and controls in front, and a
 * background that holds the own camera's picture. The front layer comes first in the tree, so it
 * needs its `zIndex` to lie over the background. The camera's state steers both layers, adding the
 * preview behind and the plate under the texts.
 */
import { Text, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useI18n } from '../../providers/i18n/I18nContext';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { OutgoingCallControls as DefaultControls, type OutgoingCallControlsProps } from '../controls/bars';
import { COVER, clearOfInsets, common } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { LobbyCameraPreview } from './LobbyCameraPreview';
import { UserInfo } from './UserInfo';
import { usePlate } from './usePlate';

export interface OutgoingCallProps extends OutgoingCallControlsProps {
  landscape?: boolean;
  /**
   * Undefined brings the default controls, and null shows none.
   */
  OutgoingCallControls?: Piece<OutgoingCallControlsProps>;
}

/** What the caller sees while the call rings, over the own picture if the camera is on. */
export function OutgoingCall({
  landscape,
  onHangupCallHandler,
  OutgoingCallControls = DefaultControls,
}: OutgoingCallProps) {
  const styles = useStyles();
  const { t } = useI18n();
  const { useCameraState } = useCallStateHooks();
  const { optimisticIsMute: isCameraOff } = useCameraState();
  // Follows the camera's switch alone, so the plate is already there while the preview still waits
  // for the permission.
  const plate = usePlate(!isCameraOff);
  return (
    <>
      <View style={styles.container}>
        <View style={[landscape && common.row, styles.content]}>
          <View style={styles.top}>
            <UserInfo landscape={landscape} titleStyle={plate} />
            <Text style={[plate, styles.calling]}>{t('Calling...')}</Text>
          </View>
          <View style={styles.bottom}>
            <View style={styles.controls}>
              {OutgoingCallControls && <OutgoingCallControls onHangupCallHandler={onHangupCallHandler} />}
            </View>
          </View>
        </View>
      </View>
      <View style={styles.background}>{!isCameraOff && <LobbyCameraPreview />}</View>
    </>
  );
}

/**
 * The slot's parts come last, so the theme can override each default. Some go by other names here:
 * `top` takes `topContainer`, `calling` takes `callingText` and `controls` takes
 * `outgoingCallControls`. In `calling` the typeface also follows the colour and margin, and wins
 * where it sets the same property.
 */
const useStyles = createStyles((theme) => {
  const { colors, outgoingCall: slot, typefaces } = theme;
  return {
    container: { ...COVER, zIndex: Z_INDEX.IN_MIDDLE, ...slot.container },
    content: { ...clearOfInsets(theme), flex: 1, ...slot.content },
    top: { flex: 1, justifyContent: 'center', ...slot.topContainer },
    calling: {
      color: colors.textPrimary,
      marginTop: 16,
      textAlign: 'center',
      ...typefaces.heading6,
      ...slot.callingText,
    },
    bottom: { alignItems: 'center', flex: 1, justifyContent: 'center', ...slot.bottomContainer },
    controls: { justifyContent: 'center', width: '100%', ...slot.outgoingCallControls },
    background: { backgroundColor: colors.sheetSecondary, flex: 1, ...slot.background },
  };
});
