/*
 * Draws a centred pane for the attachment sheet: an icon, a sentence and, if there is something to
 * press, a button. A second component fills the same pane for a refused permission; it supplies
 * the button's text and handler itself and leaves the icon, the description and the height to its
 * caller. Both take their look from the theme, whose own styles for this pane are laid over the
 * defaults.
 */
import { type GestureResponderEvent, Text, View } from 'react-native';
import { openAppSettings } from '../../../platform';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import type { IconComponent } from '../../ui/icons/IconProps';
import { centred } from '../../ui/shapes';
import { bodyText } from '../../ui/textStyles';

export interface AttachmentPickerContentProps {
  /** What the sheet leaves under its bar. */
  height?: number;
}

export interface AttachmentPickerGenericContentProps extends AttachmentPickerContentProps {
  buttonText: string;
  description: string;
  Icon: IconComponent;
  /** Without it there is no button. */
  onPress?: (event: GestureResponderEvent) => void;
}

/** A pane of an icon, a sentence and a button. */
export function AttachmentPickerGenericContent(props: AttachmentPickerGenericContentProps) {
  const { buttonText, description, height, Icon, onPress } = props;
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  // The container's style comes after `height`, so a height set by the theme wins over the one
  // passed in.
  return (
    <View style={[{ height }, styles.container]}>
      <View style={styles.info}>
        <Icon height={32} stroke={semantics.textTertiary} width={32} />
        <Text style={styles.text}>{description}</Text>
      </View>
      {onPress && (
        <View style={styles.action}>
          <Button label={buttonText} onPress={onPress} size="md" type="outline" variant="secondary" />
        </View>
      )}
    </View>
  );
}

/**
 * A press has nobody to await it, so a rejection ends here as a warning. Where `openAppSettings`
 * is undefined, the optional chain skips the `catch` as well.
 */
const openSettings = () =>
  openAppSettings?.().catch((error) => console.warn('The settings could not be opened', error));

/** Says what the app may not do, and leads to the phone's settings. A browser has none to lead to. */
export function AccessDenied(props: Omit<AttachmentPickerGenericContentProps, 'buttonText' | 'onPress'>) {
  const { t } = useTranslationContext();
  return (
    <AttachmentPickerGenericContent
      {...props}
      buttonText={t('attachmentPicker.openSettings.label', 'Change in Settings')}
      onPress={openAppSettings && openSettings}
    />
  );
}

/**
 * The theme's part is spread last and so wins over the defaults. `action` has no default of its
 * own.
 */
const useStyles = createStyles(({ attachmentPicker: { content }, semantics }) => ({
  action: content.actionContainer,
  container: {
    ...centred,
    backgroundColor: semantics.backgroundCoreElevation1,
    gap: primitives.spacingMd,
    ...content.container,
  },
  info: { ...centred, gap: primitives.spacingXs, ...content.infoContainer },
  text: { ...bodyText, color: semantics.textSecondary, maxWidth: 200, textAlign: 'center', ...content.text },
}));
