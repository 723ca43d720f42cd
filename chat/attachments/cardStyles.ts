import { useMessageContext } from '../root/contexts/MessageContext';
import { createStyles } from '../theme/createStyles';
import { primitives } from '../theme/tokens/primitives';

export const CARD_WIDTH = 256;

export const cardText = {
  fontSize: primitives.typographyFontSizeXs,
  fontWeight: primitives.typographyFontWeightRegular,
  lineHeight: primitives.typographyLineHeightTight,
} as const;

export const cardTitle = {
  ...cardText,
  fontSize: primitives.typographyFontSizeSm,
  fontWeight: primitives.typographyFontWeightSemiBold,
} as const;

export const iconRow = {
  alignItems: 'center',
  flexDirection: 'row',
  gap: primitives.spacingSm,
  padding: primitives.spacingSm,
  maxWidth: '100%',
  width: CARD_WIDTH,
} as const;

export const iconRowDetails = { flex: 1, gap: primitives.spacingXxs } as const;

const useStyles = createStyles(({ semantics }) => ({
  incomingSurface: { backgroundColor: semantics.chatBgAttachmentIncoming },
  incomingText: { color: semantics.chatTextIncoming },
  outgoingSurface: { backgroundColor: semantics.chatBgAttachmentOutgoing },
  outgoingText: { color: semantics.chatTextOutgoing },
}));

/** The colours of an attachment on the side of the conversation that its message stands on. */
export function useSideStyles() {
  const styles = useStyles();
  return useMessageContext().isMyMessage
    ? { surface: styles.outgoingSurface, text: styles.outgoingText }
    : { surface: styles.incomingSurface, text: styles.incomingText };
}
