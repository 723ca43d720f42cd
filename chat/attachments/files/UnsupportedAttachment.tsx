/*
 * Draws the card for an attachment that has no view of its own: an icon chosen by MIME type and a
 * title, with neither a size line nor a press handler. It shares its row shape with FilePreview
 * and takes its colours from the side of the conversation.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { cardTitle, iconRow, iconRowDetails, useSideStyles } from '../cardStyles';
import type { FilePreviewProps } from './FilePreview';

export type UnsupportedAttachmentProps = Pick<FilePreviewProps, 'attachment' | 'attachmentIconSize'>;

/**
 * An empty title falls back to the translated text just as a missing one does. The side's colours
 * come first in each style list, so a colour set in the theme's unsupportedAttachment wins over
 * them.
 */
export function UnsupportedAttachment({ attachment, attachmentIconSize }: UnsupportedAttachmentProps) {
  const styles = useStyles();
  const { surface, text } = useSideStyles();
  const { FileAttachmentIcon } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <View style={[surface, styles.container]}>
      <FileAttachmentIcon mimeType={attachment.custom?.mime_type} size={attachmentIconSize} />
      <View style={styles.details}>
        <Text numberOfLines={2} style={[text, styles.title]}>
          {attachment.title || t('attachment.unsupported.title', 'Unsupported Attachment')}
        </Text>
      </View>
    </View>
  );
}

UnsupportedAttachment.displayName = 'UnsupportedAttachment{messageItemView{file}}';

/**
 * The corners are rounded here because this card draws its own surface.
 */
const useStyles = createStyles(({ messageItemView: { unsupportedAttachment } }) => ({
  container: { ...iconRow, borderRadius: primitives.radiusLg, ...unsupportedAttachment.container },
  details: { ...iconRowDetails, ...unsupportedAttachment.details },
  title: { ...cardTitle, ...unsupportedAttachment.title },
}));
