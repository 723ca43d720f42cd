/*
 * Stacks a message's files in a column, one clipped card each, and leaves the drawing of each file
 * to the Attachment component from the context. The files come from the props or else from the
 * message context.
 */
import { View } from 'react-native';
import type { MessageAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';

export interface FileAttachmentGroupProps {
  /** By default the message's. */
  files?: MessageAttachment[];
}

export function FileAttachmentGroup(props: FileAttachmentGroupProps) {
  const styles = useStyles();
  const { Attachment } = useComponentsContext();
  const ofMessage = useMessageContext();
  // The default applies only when files is undefined. An empty list from the caller therefore
  // stays empty and draws nothing, even if the message has files.
  const { files = ofMessage.files } = props;
  if (!files?.length) return null;

  return (
    <View style={styles.column}>
      {files.map((file, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a file has no id, and its address changes when it is uploaded
        <View key={position} style={styles.card}>
          <Attachment attachment={file} />
        </View>
      ))}
    </View>
  );
}

FileAttachmentGroup.displayName = 'FileAttachmentGroup{messageItemView{fileAttachmentGroup}}';

/**
 * The theme's parts are spread last, so they win over the defaults here.
 */
const useStyles = createStyles(({ messageItemView: { fileAttachmentGroup } }) => ({
  card: {
    borderRadius: primitives.radiusLg,
    maxWidth: '100%',
    overflow: 'hidden',
    ...fileAttachmentGroup.attachmentContainer,
  },
  column: { alignItems: 'center', gap: primitives.spacingXs, ...fileAttachmentGroup.container },
}));
