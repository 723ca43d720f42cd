/*
 * Draws a row's outline out of animated blocks: an avatar, two lines of text, a footer and a time.
 * It takes no properties and reads no thread, so it can stand before anything has loaded. Sizes,
 * colours and the animation's duration come from the theme, where the `threadListSkeleton` slots
 * override the defaults below.
 */
import { View, type ViewStyle } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { SkeletonBlock } from '../../ui/indicators/SkeletonBlock';
import { square } from '../../ui/shapes';

/** Holds the place of a row while the first page loads. */
export function ThreadListItemSkeleton() {
  const styles = useStyles();
  const { animationTime } = useTheme().theme.threadListSkeleton;
  // Called as a function and not used as a component. A component defined here would be a new type
  // at each drawing, and React would mount the blocks anew and restart their animation.
  const block = (style: ViewStyle) => <SkeletonBlock duration={animationTime} style={style} />;
  return (
    <View style={styles.container} testID="channel-preview-skeleton">
      <View style={styles.content}>
        {block(styles.avatar)}
        <View style={styles.textContainer}>
          <View style={styles.contentContainer}>
            {block(styles.headerLabel)}
            {block(styles.body)}
          </View>
          <View style={styles.footerRow}>
            {block(styles.footerIcon)}
            {block(styles.footerPill)}
            {block(styles.footerPill)}
          </View>
        </View>
        {block(styles.timestamp)}
      </View>
    </View>
  );
}

// The name in braces is the theme key that this component reads.
ThreadListItemSkeleton.displayName = 'ThreadListItemSkeleton{threadListSkeleton}';

const { radiusMax, spacingMd, spacingSm, spacingXs, spacingXxs } = primitives;
/**
 * The clipping keeps whatever a block draws inside itself within the round ends.
 */
const pill = { borderRadius: radiusMax, overflow: 'hidden' } as const;

/**
 * The avatar and the time are both 48 wide, and the text column takes what is left after gaps and
 * padding. Percentages refer to that column: if it is 200 wide, `headerLabel` is 80 and `body`
 * 200.
 */
const useStyles = createStyles(({ semantics, threadListSkeleton: slots }) => ({
  avatar: { ...pill, ...square(48), ...slots.avatar },
  body: { ...pill, height: 20, width: '100%', ...slots.body },
  container: {
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: 1,
    flexDirection: 'row',
    ...slots.container,
  },
  content: {
    alignItems: 'flex-start',
    flexDirection: 'row',
    gap: spacingSm,
    padding: spacingMd,
    width: '100%',
    ...slots.content,
  },
  contentContainer: { gap: spacingXs, paddingVertical: spacingXxs, ...slots.contentContainer },
  footerIcon: { ...pill, ...square(24), ...slots.footerIcon },
  footerPill: { ...pill, height: 12, width: 64, ...slots.footerPill },
  footerRow: { alignItems: 'center', flexDirection: 'row', gap: spacingXs, ...slots.footerRow },
  headerLabel: { ...pill, height: 12, width: '40%', ...slots.headerLabel },
  textContainer: { flex: 1, gap: spacingXs, ...slots.textContainer },
  timestamp: { ...pill, height: 16, width: 48, ...slots.timestamp },
}));
