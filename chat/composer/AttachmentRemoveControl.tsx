import { Pressable, type PressableProps, View } from 'react-native';
import { useA11yLabel } from '../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../root/components/ComponentsContext';
import type { TextParameters } from '../root/i18n/translator';
import { createStyles } from '../theme/createStyles';
import { useTheme } from '../theme/ThemeContext';
import { primitives } from '../theme/tokens/primitives';
import { dimmedWhilePressed } from './look';

export interface AttachmentRemoveControlProps extends PressableProps {
  accessibilityLabelKey?: string;
  accessibilityLabelParams?: TextParameters;
}

export function AttachmentRemoveControl({
  accessibilityLabelKey = 'messageInput.removeAttachment.accessibilityLabel',
  accessibilityLabelParams,
  ...pressable
}: AttachmentRemoveControlProps) {
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  const { dismissIcon, dismissIconColor } = messageComposer.dismissAttachmentUpload;
  const { icons } = useComponentsContext();
  return (
    <Pressable
      aria-label={useA11yLabel(accessibilityLabelKey, accessibilityLabelParams)}
      hitSlop={15}
      role="button"
      style={(state) => [dimmedWhilePressed(state), styles.dismiss]}
      testID="remove-upload-preview"
      {...pressable}
    >
      <View style={styles.reach} />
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
  reach: { bottom: -12, end: 0, position: 'absolute', start: -12, top: 0 },
  dismiss: {
    backgroundColor: semantics.controlRemoveControlBg,
    borderColor: semantics.controlRemoveControlBorder,
    borderRadius: primitives.radiusXl,
    borderWidth: 2,
    ...messageComposer.dismissAttachmentUpload.dismiss,
  },
}));
