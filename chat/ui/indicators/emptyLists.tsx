/*
 * Two placeholders for lists without content: a general one with a given icon, a title and an
 * optional subtitle, and one for a search without results. Both fill their parent, centre what
 * they hold and share one set of styles, in which the theme has a separate section for each.
 */
import { Text, View } from 'react-native';
import { isRightToLeft } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import type { IconComponent } from '../icons/IconProps';
import { centred } from '../shapes';
import { bodyText, strongText } from '../textStyles';

export interface EmptyListProps {
  icon: IconComponent;
  /**
   * Missing or empty, it leaves no text element behind, and so no extra gap under the title.
   */
  subtitle?: string;
  title: string;
}

/**
 * The icon arrives as a component, renamed on the way in because JSX takes a lower-case tag for a
 * built-in element.
 */
export function EmptyList({ icon: Icon, subtitle, title }: EmptyListProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  return (
    <View style={styles.list} testID="empty-list">
      <Icon size={32} stroke={semantics.textTertiary} />
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      </View>
    </View>
  );
}

EmptyList.displayName = 'EmptyList{emptyList}';

/**
 * Unlike the general list, it takes its icon from the components context, so the caller supplies
 * just the label.
 */
export function EmptySearchResult({ label }: { label: string }) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <View style={styles.search} testID="empty-search-result">
      <icons.Search size={24} stroke={semantics.textTertiary} />
      <Text style={styles.label}>{label}</Text>
    </View>
  );
}

EmptySearchResult.displayName = 'EmptySearchResult{emptySearchResult}';

const useStyles = createStyles(({ emptyList, emptySearchResult, semantics }) => {
  // Spread first in both containers, so the paddings and then the theme's values can override it.
  const box = { ...centred, gap: primitives.spacingSm, height: '100%', width: '100%' } as const;
  // The text is centred either way; the writing direction still decides the order of mixed text
  // and where closing punctuation falls. `as const` keeps the literal types that the style
  // properties demand.
  const text = { textAlign: 'center', writingDirection: isRightToLeft() ? 'rtl' : 'ltr' } as const;
  return {
    label: { ...bodyText, ...text, color: semantics.textSecondary, ...emptySearchResult.text },
    list: {
      ...box,
      paddingHorizontal: primitives.spacingMd,
      paddingVertical: primitives.spacing3xl,
      ...emptyList.container,
    },
    search: { ...box, paddingVertical: primitives.spacingXl, ...emptySearchResult.container },
    subtitle: { ...bodyText, ...text, color: semantics.textSecondary, ...emptyList.subtitle },
    texts: { alignItems: 'center', gap: primitives.spacingXs, width: '100%' },
    title: { ...strongText, ...text, color: semantics.textPrimary, ...emptyList.title },
  };
});
