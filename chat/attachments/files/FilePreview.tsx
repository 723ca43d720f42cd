/*
 * Lays out one row for a file: the icon, then a column with the title above a second line. That
 * line is the caller's indicator if there is one, or else a text from lengthOrSize. Styles build
 * up in three layers, each winning over the one before: the shared card styles, the theme, and
 * those given by the caller.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import {
  getDurationLabelFromDuration,
  getFileSizeDisplayText,
  isAudioAttachment,
  isVoiceRecordingAttachment,
  type MessageAttachment,
} from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { finePrint } from '../../ui/textStyles';
import { cardTitle, iconRow, iconRowDetails } from '../cardStyles';
import type { FileIconSize } from './FileIcon';

export interface FilePreviewProps {
  attachment: MessageAttachment;
  attachmentIconSize?: FileIconSize;
  /** Stands in place of the size line. */
  indicator?: ReactNode;
  styles?: {
    container?: StyleProp<ViewStyle>;
    details?: StyleProp<ViewStyle>;
    size?: StyleProp<TextStyle>;
    title?: StyleProp<TextStyle>;
  };
  titleNumberOfLines?: number;
}

/**
 * Chooses the text of the second line. A missing or zero duration gives the file size.
 */
function lengthOrSize(attachment: MessageAttachment) {
  const { duration, file_size } = attachment.custom ?? {};
  if (!duration) return getFileSizeDisplayText(file_size);
  // Sound is counted in seconds, video in milliseconds.
  const isSound = isAudioAttachment(attachment) || isVoiceRecordingAttachment(attachment);
  // The label is made from milliseconds, so a sound of 12 becomes 12000, while a video of 12000
  // passes unchanged.
  return getDurationLabelFromDuration(isSound ? duration * 1000 : duration);
}

/** A file's icon, name and size in a row. */
export function FilePreview({
  attachment,
  attachmentIconSize,
  indicator,
  styles: given,
  titleNumberOfLines = 2,
}: FilePreviewProps) {
  const styles = useStyles();
  const { FileAttachmentIcon } = useComponentsContext();
  return (
    <View style={[styles.container, given?.container]}>
      <FileAttachmentIcon mimeType={attachment.custom?.mime_type} size={attachmentIconSize} />
      <View style={[styles.details, given?.details]}>
        <Text numberOfLines={titleNumberOfLines} style={[styles.title, given?.title]}>
          {attachment.title}
        </Text>
        {indicator || (
          <Text numberOfLines={1} style={[styles.size, given?.size]}>
            {lengthOrSize(attachment)}
          </Text>
        )}
      </View>
    </View>
  );
}

FilePreview.displayName = 'FilePreview{messageItemView{file}}';

/**
 * The row and its details start from the shapes in cardStyles, so a change there also moves the
 * card of unsupported attachments.
 */
const useStyles = createStyles(({ messageItemView: { file }, semantics }) => ({
  container: { ...iconRow, ...file.container },
  details: { ...iconRowDetails, ...file.details },
  size: { ...finePrint, color: semantics.textPrimary, ...file.fileSize },
  title: { ...cardTitle, color: semantics.textPrimary, ...file.title },
}));
