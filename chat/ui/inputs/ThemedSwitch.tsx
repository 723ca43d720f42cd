import { Switch, type SwitchProps } from 'react-native';
import { useTheme } from '../../theme/ThemeContext';
import { useRtlMirrorSwitchStyle } from './useRtlMirrorSwitchStyle';

/** The platform's switch in the theme's colours. */
export function ThemedSwitch({ style, ...control }: SwitchProps) {
  const { semantics } = useTheme().theme;
  const mirrored = useRtlMirrorSwitchStyle();
  // Only the browser's switch knows it, and would else turn green.
  const activeThumb: object = { activeThumbColor: semantics.controlToggleSwitchKnob };
  return (
    <Switch
      {...activeThumb}
      {...control}
      style={[mirrored, style]}
      thumbColor={semantics.controlToggleSwitchKnob}
      trackColor={{ false: semantics.controlToggleSwitchBg, true: semantics.controlToggleSwitchBgSelected }}
    />
  );
}
