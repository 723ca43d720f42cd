/*
 * Shows what stands in a list that has no items, chosen by the type of the list. Channels,
 * messages and threads get a text under a bubble icon; everything else gets a plain line of text.
 * The texts come from the translation context with an English fallback, the icon from the
 * components context and the looks from the theme.
 */
import type { ReactNode } from 'react';
import { Text, View, type ViewProps } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../shapes';
import { bodyText } from '../textStyles';
import type { ListType } from './listType';

/**
 * Without a type the indicator falls to the plain text.
 */
export interface EmptyStateIndicatorProps {
  listType?: ListType;
}

/**
 * The caller passes the container style, because the theme can adjust the box of channels and of
 * messages separately.
 */
function UnderBubble({ children, style }: { children: ReactNode; style: ViewProps['style'] }) {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <View style={style}>
      <icons.MessageBubbleEmpty height={27} stroke={semantics.textTertiary} width={25} />
      {children}
    </View>
  );
}

export function EmptyStateIndicator({ listType }: EmptyStateIndicatorProps) {
  const styles = useStyles();
  // `t` takes the key first and then the English text to fall back on.
  const { t } = useTranslationContext();

  switch (listType) {
    case 'channel':
      return (
        <UnderBubble style={[styles.box, styles.channelContainer]}>
          <Text style={[styles.title, styles.channelTitle]} testID="empty-channel-state-title">
            {t('indicators.emptyState.noConversations.text', 'No conversations yet')}
          </Text>
        </UnderBubble>
      );
    // The message title has a style of its own, larger and bolder than the shared `title` of the
    // other two lists.
    case 'message':
      return (
        <UnderBubble style={[styles.box, styles.messageContainer]}>
          <Text style={styles.messageTitle}>
            {t('indicators.emptyState.noChats.text', 'No chats here yet…')}
          </Text>
        </UnderBubble>
      );
    case 'threads':
      return (
        <UnderBubble style={styles.box}>
          <Text style={styles.title}>
            {t('indicators.emptyState.noThreads.text', 'Reply to a message to start a thread')}
          </Text>
        </UnderBubble>
      );
    // Also reached by `thread`, the replies to one message, which differs from `threads` by one
    // letter. The theme's message container is applied to the text itself here, as there is no box
    // around it.
    default:
      return (
        <Text style={[styles.plain, styles.messageContainer]}>
          {t('indicators.emptyState.noItems.text', 'No items exist')}
        </Text>
      );
  }
}

/**
 * The theme's parts come last, by spread or by their place in a style array, so that they win over
 * the defaults. The channel title is layered over `title` in the component, which leaves the title
 * of the threads untouched by it.
 */
const useStyles = createStyles(({ emptyStateIndicator, semantics }) => ({
  box: { ...centred, flex: 1 },
  channelContainer: emptyStateIndicator.channelContainer,
  channelTitle: emptyStateIndicator.channelTitle,
  messageContainer: emptyStateIndicator.messageContainer,
  messageTitle: {
    color: semantics.textPrimary,
    fontSize: primitives.typographyFontSizeXl,
    fontWeight: primitives.typographyFontWeightBold,
    paddingBottom: primitives.spacingXs,
    ...emptyStateIndicator.messageTitle,
  },
  plain: { color: semantics.textSecondary },
  title: {
    ...bodyText,
    color: semantics.textSecondary,
    paddingVertical: primitives.spacingSm,
    textAlign: 'center',
  },
}));
