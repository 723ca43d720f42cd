import { Pressable, type PressableProps, View } from 'react-native';
import { useA11yLabel } from '../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../root/components/ComponentsContext';
import type { TextParameters } from '../root/i18n/translator';
import { createStyles } from '../theme/createStyles';
import { useTheme } from '../theme/ThemeContext';
import { primitives } from '../theme/tokens/primitives';
import { ownColors } from '../ui/ownColors';
import { dimmedWhilePressed } from './look';

const HIT_SLOP = 15;
/** From the corner inwards, since most frames cut what stands out of them. With the cross, 48 points each way. */
const REACH = 28;

export interface AttachmentRemoveControlProps extends PressableProps {
  accessibilityLabelKey?: string;
  accessibilityLabelParams?: TextParameters;
  /** How far beside the cross a press counts: less where it may mean something else. */
  reach?: number;
}

export function AttachmentRemoveControl({
  accessibilityLabelKey = 'messageInput.removeAttachment.accessibilityLabel',
  accessibilityLabelParams,
  reach = REACH,
  ...pressable
}: AttachmentRemoveControlProps) {
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  const { dismissIcon, dismissIconColor } = messageComposer.dismissAttachmentUpload;
  const { icons } = useComponentsContext();
  return (
    <Pressable
      aria-label={useA11yLabel(accessibilityLabelKey, accessibilityLabelParams)}
      hitSlop={Math.min(reach, HIT_SLOP)}
      role="button"
      style={(state) => [dimmedWhilePressed(state), styles.dismiss]}
      testID="remove-upload-preview"
      {...pressable}
    >
      <View style={[styles.reach, { bottom: -reach, start: -reach }]} />
      <icons.NewClose
        height={16}
        stroke={dismissIconColor || semantics.controlRemoveControlIcon}
        {...dismissIcon}
        width={16}
      />
    </Pressable>
  );
}

const useStyles = createStyles(({ messageComposer, semantics }) => ({
  // A browser knows no hit slop, and the control alone is too small for a finger.
  reach: { end: 0, position: 'absolute', top: 0 },
  dismiss: {
    ...ownColors,
    backgroundColor: semantics.controlRemoveControlBg,
    borderColor: semantics.controlRemoveControlBorder,
    borderRadius: primitives.radiusXl,
    borderWidth: 2,
    ...messageComposer.dismissAttachmentUpload.dismiss,
  },
}));
