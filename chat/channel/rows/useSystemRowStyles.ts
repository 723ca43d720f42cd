import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { captionBox, captionText } from './captionStyles';

/** The pill that stands in place of a message. */
export const useSystemRowStyles = createStyles(
  ({ messageItemView: { messageBlocked }, messageList, semantics }) => ({
    container: {
      ...captionBox(semantics),
      borderColor: semantics.borderCoreSubtle,
      borderRadius: primitives.radiusXl,
      borderWidth: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      columnGap: primitives.spacingXs,
      marginVertical: primitives.spacingXs,
      ...messageBlocked.container,
    },
    dateText: { ...messageList.messageSystem.dateText },
    text: {
      ...captionText(semantics),
      flexShrink: 1,
      fontWeight: primitives.typographyFontWeightRegular,
      textAlign: 'center',
      ...messageBlocked.text,
    },
  }),
);
