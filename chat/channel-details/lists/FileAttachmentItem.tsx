/*
 * Draws one file of the channel's file list as a pressable row around the shared file preview. A
 * press opens the file, unless the caller has passed a handler of its own. The look of the preview
 * is adjusted by handing it styles, so a replaced FilePreview receives them as well.
 */
import { Pressable, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { bodyText } from '../../ui/textStyles';
import { pressedRow } from '../look';
import { type AttachmentListEntry, openFile } from './entries';

export interface FileAttachmentItemProps extends AttachmentListEntry {
  /** Called in place of opening the file. */
  onPress?: (entry: AttachmentListEntry) => void;
}

/**
 * The handler gets attachment and message put together again as one entry, without the other
 * props. With no handler, attachment.asset_url goes to openFile.
 */
export function FileAttachmentItem({ attachment, message, onPress }: FileAttachmentItemProps) {
  const styles = useStyles();
  const { FilePreview } = useComponentsContext();
  return (
    <View style={styles.container} testID={`file-attachment-item-${message.id}`}>
      <Pressable
        onPress={() => (onPress ? onPress({ attachment, message }) : openFile(attachment.asset_url))}
        role="button"
        style={({ pressed }) => pressed && styles.pressed}
        testID={`file-attachment-row-${message.id}`}
      >
        <FilePreview
          attachment={attachment}
          styles={{ container: styles.preview, size: styles.size, title: styles.title }}
        />
      </Pressable>
    </View>
  );
}

FileAttachmentItem.displayName = 'FileAttachmentItem{fileAttachmentItem}';

/**
 * In container the theme's values come last and win; the preview, size and title styles have no
 * theme override of their own here.
 */
const useStyles = createStyles((theme) => ({
  container: {
    paddingHorizontal: primitives.spacingXxs,
    ...theme.channelDetails.fileAttachmentItem.container,
  },
  pressed: pressedRow(theme),
  preview: { width: '100%' },
  size: { color: theme.semantics.textTertiary },
  title: bodyText,
}));
