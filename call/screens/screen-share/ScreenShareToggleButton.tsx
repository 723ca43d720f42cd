/*
 * Draws the button that starts or stops a screen share, with its look taken from whether a share
 * is published. The hook supplies that state and the press handler, and the component only maps
 * them to colour, icon and label.
 */
import { ScreenShare, StopScreenShare } from '../../providers/icons/icons';
import { useTheme } from '../../providers/theme/ThemeContext';
import { IconButton } from '../controls/IconButton';
import { type ScreenShareOptions, useScreenShareButton } from './useScreenShareButton';

export interface ScreenShareToggleButtonProps {
  onScreenShareStartedHandler?: () => void;
  /** Called as the user stops the share, before it has ended. */
  onScreenShareStoppedHandler?: () => void;
  screenShareOptions?: ScreenShareOptions;
}

/**
 * `color` is a key into the theme's colours and not a colour itself; `as const` keeps it a literal
 * type, so that the lookup type-checks.
 */
export const SHARE_BUTTON_LOOKS = {
  idle: { color: 'buttonSecondary', Icon: ScreenShare, name: 'Share screen' },
  sharing: { color: 'buttonWarning', Icon: StopScreenShare, name: 'Stop sharing screen' },
} as const;

/** Starts and stops sharing the screen. Absent in a call that allows no sharing. */
export function ScreenShareToggleButton({
  onScreenShareStartedHandler,
  onScreenShareStoppedHandler,
  screenShareOptions,
}: ScreenShareToggleButtonProps) {
  const { colors, screenShareToggleButton, variants } = useTheme().theme;
  // The arguments go by position. The fourth, left undefined here, is the handler for a user
  // without the right to share.
  const { hasPublishedScreenShare, onPress } = useScreenShareButton(
    undefined,
    onScreenShareStartedHandler,
    onScreenShareStoppedHandler,
    undefined,
    screenShareOptions,
  );
  // A missing `onPress` is the hook's sign that there is nothing to offer. The return must stay
  // below the hooks, which have to run on each draw.
  if (!onPress) return null;
  const { color, Icon, name } = SHARE_BUTTON_LOOKS[hasPublishedScreenShare ? 'sharing' : 'idle'];
  return (
    <IconButton
      color={colors[color]}
      Icon={Icon}
      iconSize={variants.iconSizes.md}
      name={name}
      onPress={onPress}
      style={screenShareToggleButton}
    />
  );
}
