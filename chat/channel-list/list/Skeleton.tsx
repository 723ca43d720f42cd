/*
 * Lays out an imitation of a channel row from four blocks: an avatar, a title with a badge beside
 * it, and a subtitle beneath them. The four share one `animationTime` from the theme, so a single
 * value sets the pace of the whole row. Nothing here depends on a channel, which lets the row be
 * drawn before any data has come.
 */
import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { SkeletonBlock } from '../../ui/indicators/SkeletonBlock';
import { square } from '../../ui/shapes';

/** Holds the place of a row while the first page loads. */
export function Skeleton() {
  const styles = useStyles();
  const { animationTime } = useTheme().theme.channelListSkeleton;
  return (
    <View style={styles.container} testID="channel-preview-skeleton">
      <View style={styles.content}>
        <SkeletonBlock duration={animationTime} style={styles.avatar} />
        <View style={styles.textContainer}>
          <View style={styles.headerRow}>
            <SkeletonBlock duration={animationTime} style={styles.title} />
            <SkeletonBlock duration={animationTime} style={styles.badge} />
          </View>
          <SkeletonBlock duration={animationTime} style={styles.subtitle} />
        </View>
      </View>
    </View>
  );
}

Skeleton.displayName = 'Skeleton{channelListSkeleton}';

const { radiusMax, spacingMd, spacingXs } = primitives;
/**
 * `overflow` clips what a block draws inside itself to its rounded corners.
 */
const block = { borderRadius: radiusMax, height: spacingMd, overflow: 'hidden' } as const;
const row = { alignItems: 'center', flexDirection: 'row', gap: spacingMd, width: '100%' } as const;

/**
 * The order of the spreads matters: the shared shape first, then the block's own size, then the
 * theme's slot, whose values win. `Skeleton` reads this constant only when it renders, after the
 * module has run to its end.
 */
const useStyles = createStyles(({ channelListSkeleton: slots, semantics }) => ({
  avatar: { ...block, ...square(48), ...slots.avatar },
  badge: { ...block, width: 48, ...slots.badge },
  container: {
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: 1,
    flexDirection: 'row',
    ...slots.container,
  },
  content: { ...row, padding: spacingMd, ...slots.content },
  headerRow: { ...row, ...slots.headerRow },
  subtitle: { ...block, width: '65%', ...slots.subtitle },
  textContainer: { flex: 1, gap: spacingXs, ...slots.textContainer },
  title: { ...block, flex: 1, ...slots.title },
}));
