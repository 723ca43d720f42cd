/*
 * Draws a date that is already formatted as a pill of one line, cutting off what doesn't fit.
 */
import { Text, View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { captionText, datePill } from './captionStyles';

export interface DateHeaderProps {
  dateString?: string;
}

export function DateHeader({ dateString }: DateHeaderProps) {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <Text numberOfLines={1} style={styles.text}>
        {dateString}
      </Text>
    </View>
  );
}

/**
 * The theme's own entries are spread last, so they win over the shared pill and caption.
 */
const useStyles = createStyles(({ dateHeader, semantics }) => ({
  container: { ...datePill(semantics), ...dateHeader.container },
  text: { ...captionText(semantics), ...dateHeader.text },
}));
