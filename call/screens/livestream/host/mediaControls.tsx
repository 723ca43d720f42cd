/*
 * Draws the host's square buttons for the microphone, the camera and the screen share. Each device
 * button takes a switch from a hook and a slot from the theme, and hands both to one shared
 * `DeviceButton`. The sharing button is built apart from them, because its icon, colour and label
 * come from a table that is read by whether a share is being published.
 */
import { View } from 'react-native';
import { createStyles } from '../../../providers/theme/createStyles';
import type { CallTheme } from '../../../providers/theme/defaultTheme';
import { useTheme } from '../../../providers/theme/ThemeContext';
import { type DeviceSwitch, useCameraSwitch, useMicrophoneSwitch } from '../../controls/deviceSwitches';
import { SHARE_BUTTON_LOOKS } from '../../screen-share/ScreenShareToggleButton';
import { useScreenShareButton } from '../../screen-share/useScreenShareButton';
import { SquareButton } from '../SquareButton';

export function LivestreamMediaControls() {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <LivestreamAudioControlButton />
      <LivestreamVideoControlButton />
    </View>
  );
}

export function LivestreamAudioControlButton() {
  const { livestreamAudioControlButton } = useTheme().theme;
  return (
    <DeviceButton
      device={useMicrophoneSwitch('LivestreamAudioControlButton')}
      slot={livestreamAudioControlButton}
    />
  );
}

/** Absent in a call without video. */
export function LivestreamVideoControlButton() {
  const { livestreamVideoControlButton } = useTheme().theme;
  const camera = useCameraSwitch('LivestreamVideoControlButton');
  // Without a camera switch the expression is its falsy value, which React renders as nothing.
  return camera && <DeviceButton device={camera} slot={livestreamVideoControlButton} />;
}

function DeviceButton({
  device,
  slot,
}: {
  device: DeviceSwitch;
  /**
   * The camera's slot is passed through this type too, so the two slots must keep compatible
   * shapes in the theme.
   */
  slot: CallTheme['livestreamAudioControlButton'];
}) {
  const styles = useStyles();
  return (
    <SquareButton
      Icon={device.Icon}
      iconSize="md"
      iconStyle={slot.icon}
      name={device.name}
      onPress={device.toggle}
      style={[styles.button, slot.container]}
    />
  );
}

/** Absent in a call that allows no sharing. */
export function LivestreamScreenShareToggleButton() {
  const { colors, livestreamScreenShareToggleButton: slot } = useTheme().theme;
  const styles = useStyles();
  const { hasPublishedScreenShare, onPress } = useScreenShareButton();
  // This return stands below the hooks, since React needs the same hooks in each render, with or
  // without a handler.
  if (!onPress) return null;
  const { color, Icon, name } = SHARE_BUTTON_LOOKS[hasPublishedScreenShare ? 'sharing' : 'idle'];
  return (
    <SquareButton
      color={colors[color]}
      Icon={Icon}
      iconStyle={slot.icon}
      name={name}
      onPress={onPress}
      style={[styles.button, slot.container]}
    />
  );
}

const useStyles = createStyles(({ livestreamMediaControls }) => ({
  container: { alignItems: 'center', flexDirection: 'row', ...livestreamMediaControls.container },
  button: { borderRadius: 4, marginHorizontal: 4 },
}));
