import { useMessageContext } from '../root/contexts/MessageContext';
import { createStyles } from '../theme/createStyles';
import { primitives } from '../theme/tokens/primitives';
import { strongFinePrint } from '../ui/textStyles';

export const CARD_WIDTH = 256;

export const cardTitle = { ...strongFinePrint, fontSize: primitives.typographyFontSizeSm };

/** A text that filled its line would stand at the side where its own script begins, away from the others. */
export const textColumn = { alignItems: 'flex-start', gap: primitives.spacingXxs } as const;

export const iconRow = {
  alignItems: 'center',
  flexDirection: 'row',
  gap: primitives.spacingSm,
  padding: primitives.spacingSm,
  maxWidth: '100%',
  width: CARD_WIDTH,
} as const;

export const iconRowDetails = { ...textColumn, flex: 1 } as const;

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
