/*
 * Draws the buttons that switch the microphone and the camera, before and during a call, and one
 * that changes the camera in use. A hook describes the device as a switch with icon, name, state
 * and toggle, and one shared component turns that into an icon button in the theme's colours. The
 * buttons for use during a call also stand inside a check for the capability to send audio or
 * video. A press handler from outside replaces the built-in action and does not run beside it.
 */
import type { ColorValue } from 'react-native';
import { OwnCapability } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { Restricted } from '../../providers/bindings/Restricted';
import { CameraSwitch } from '../../providers/icons/icons';
import { useTheme } from '../../providers/theme/ThemeContext';
import { logFailure } from '../shared/operations';
import type { CallControlsButtonProps } from './CallControlsButton';
import { type DeviceSwitch, useCameraSwitch, useIsVideoEnabled, useMicrophoneSwitch } from './deviceSwitches';
import { type ControlProps, IconButton } from './IconButton';

interface DeviceButtonProps extends ControlProps, Pick<CallControlsButtonProps, 'size' | 'style'> {
  /**
   * Undefined when there is nothing to switch, as for the camera in a call without video.
   */
  device: DeviceSwitch | undefined;
  iconSize: number;
}

/**
 * Size, style and icon size pass through in `look`, which is spread first so that the colour,
 * icon, name and press set here win over it.
 */
function DeviceButton({ device, onPressHandler, ...look }: DeviceButtonProps) {
  const { colors } = useTheme().theme;
  // The theme hook has to run before this exit, because React expects the same hooks at each
  // render and the device may appear or vanish between two of them.
  if (!device) return null;
  return (
    <IconButton
      {...look}
      color={device.isOff ? colors.buttonWarning : colors.buttonSecondary}
      Icon={device.Icon}
      name={device.name}
      onPress={onPressHandler ?? device.toggle}
    />
  );
}

/** Switches the microphone before the call is joined. */
export function ToggleAudioPreviewButton({ onPressHandler }: ControlProps) {
  const { defaults, toggleAudioPreviewButton, variants } = useTheme().theme;
  return (
    <DeviceButton
      device={useMicrophoneSwitch('ToggleAudioPreviewButton')}
      iconSize={defaults.iconSize}
      onPressHandler={onPressHandler}
      size={variants.buttonSizes.md}
      style={toggleAudioPreviewButton}
    />
  );
}

/** Switches the camera before the call is joined. */
export function ToggleVideoPreviewButton({ onPressHandler }: ControlProps) {
  const { toggleVideoPreviewButton, variants } = useTheme().theme;
  return (
    <DeviceButton
      device={useCameraSwitch('ToggleVideoPreviewButton')}
      iconSize={variants.iconSizes.lg}
      onPressHandler={onPressHandler}
      size={variants.buttonSizes.md}
      style={toggleVideoPreviewButton}
    />
  );
}

/**
 * The switch hook runs as part of this component's own render, whatever `Restricted` does with its
 * child, so the order of hooks does not depend on the grant.
 */
export function ToggleAudioPublishingButton({ onPressHandler }: ControlProps) {
  const { defaults, toggleAudioPublishingButton } = useTheme().theme;
  return (
    <Restricted requiredGrants={[OwnCapability.SEND_AUDIO]}>
      <DeviceButton
        device={useMicrophoneSwitch('ToggleAudioPublishingButton')}
        iconSize={defaults.iconSize}
        onPressHandler={onPressHandler}
        style={toggleAudioPublishingButton}
      />
    </Restricted>
  );
}

/**
 * Two conditions meet here: `Restricted` asks for the grant, and a call without video gives no
 * device, for which nothing is drawn.
 */
export function ToggleVideoPublishingButton({ onPressHandler }: ControlProps) {
  const { toggleVideoPublishingButton, variants } = useTheme().theme;
  return (
    <Restricted requiredGrants={[OwnCapability.SEND_VIDEO]}>
      <DeviceButton
        device={useCameraSwitch('ToggleVideoPublishingButton')}
        iconSize={variants.iconSizes.md}
        onPressHandler={onPressHandler}
        style={toggleVideoPublishingButton}
      />
    </Restricted>
  );
}

export interface ToggleCameraFaceButtonProps extends ControlProps {
  /**
   * Serves the button while on and while disabled. If it is left out, the disabled button takes
   * the theme's sheet colour.
   */
  backgroundColor?: ColorValue;
}

/** Changes between the front and the rear camera. */
export function ToggleCameraFaceButton({ backgroundColor, onPressHandler }: ToggleCameraFaceButtonProps) {
  const { colors, toggleCameraFaceButton, variants } = useTheme().theme;
  const { useCameraState } = useCallStateHooks();
  const { camera, direction = 'front', optimisticIsMute: isOff } = useCameraState();
  // The last hook stands in this condition, so it still runs at each render. Another hook must not
  // be added below it.
  if (!useIsVideoEnabled()) return null;

  // Without a camera the whole chain ends at `?.`, and a press does nothing. A failed flip is
  // passed to the log and does not become an unhandled rejection.
  const flip = () => camera?.flip().catch(logFailure('ToggleCameraFaceButton', 'Error flipping the camera'));
  // An unknown direction counts as front. The result matters only while the camera is on, since
  // the disabled colour replaces it otherwise.
  const colorWhileOn = direction === 'front' ? colors.iconPrimary : colors.buttonPrimary;
  return (
    <Restricted requiredGrants={[OwnCapability.SEND_VIDEO]}>
      <IconButton
        color={backgroundColor}
        disabled={isOff}
        disabledColor={backgroundColor ?? colors.sheetSecondary}
        Icon={CameraSwitch}
        iconColor={isOff ? colors.buttonDisabled : colorWhileOn}
        iconSize={variants.iconSizes.md}
        name="Switch camera"
        onPress={onPressHandler ?? flip}
        style={toggleCameraFaceButton}
      />
    </Restricted>
  );
}
