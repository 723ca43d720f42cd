/*
 * Draws the row that tells who pinned a message, with "You" in place of the signed-in user's own
 * name. The message comes from the prop or else from the context, and one that is not pinned draws
 * nothing.
 */
import { Text, View } from 'react-native';
import type { Message } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { strongFinePrint } from '../../ui/textStyles';
import { META_ICON_SIZE, metaLine } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';

export interface MessagePinnedHeaderProps {
  message?: Message;
}

export function MessagePinnedHeader({ message }: MessagePinnedHeaderProps) {
  const styles = useStyles();
  const context = useMessageContext();
  const { client } = useChatContext();
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  const { pinned, pinned_by: pinner } = message ?? context.message;
  if (!pinned) return null;

  // The check for a pinner comes first because, with neither a pinner nor a signed-in user, two
  // undefined ids would be equal and give "You". Without a pinner the row shows its label and no
  // name.
  const name = pinner && pinner.id === client.user?.id ? t('common.you.label', 'You') : pinner?.name;
  return (
    <View aria-label="Message Pinned Header" style={styles.container}>
      <icons.Pin size={META_ICON_SIZE} stroke={styles.label.color} />
      <Text style={styles.label}>
        {t('message.pinnedBy.text', 'Pinned by')} {name}
      </Text>
    </View>
  );
}

/**
 * The theme's own styles are spread last, so they win over the defaults. The icon takes its colour
 * from the finished label style and follows such a change.
 */
const useStyles = createLiftableStyles(({ messageItemView: { pinnedHeader }, semantics }, ink) => ({
  container: { ...metaLine, ...pinnedHeader.container },
  label: { ...strongFinePrint, color: ink(semantics.textPrimary), flexShrink: 1, ...pinnedHeader.label },
}));
