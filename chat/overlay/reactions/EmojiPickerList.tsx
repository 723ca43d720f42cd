import { Pressable } from 'react-native';
import { asToggle } from '../../../platform';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { Emoji } from '../../ui/emoji/Emoji';
import { emojis } from '../../ui/emoji/emojis';
import { toUnicodeScalarString } from '../../ui/emoji/toUnicodeScalarString';
import { round } from '../../ui/shapes';
import { useHasOwnReaction } from './ownReactions';

const COLUMNS = 7;
const ROW_HEIGHT = 54;

export const REACTION_SHEET_HEIGHT = 424;

export interface EmojiPickerListProps {
  onSelectReaction: (type: string) => void;
  /** Draws all rows in the first pass, and not only the first few. */
  renderFullInitially?: boolean;
}

function EmojiPickerListItem({
  emoji,
  onSelectEmoji,
}: {
  emoji: string;
  onSelectEmoji: (emoji: string) => void;
}) {
  const styles = useStyles();
  const isOwn = useHasOwnReaction(toUnicodeScalarString(emoji));
  return (
    <Pressable
      {...asToggle(isOwn)}
      onPress={() => onSelectEmoji(emoji)}
      role="button"
      style={[styles.cell, isOwn && styles.selected]}
    >
      <Emoji item={emoji} size={28} />
    </Pressable>
  );
}

/** The grid of all further reactions, for a bottom sheet. */
export function EmojiPickerList({ onSelectReaction, renderFullInitially = true }: EmojiPickerListProps) {
  const styles = useStyles();
  const onSelectEmoji = (emoji: string) => onSelectReaction(toUnicodeScalarString(emoji));
  return (
    <DravelBottomSheetModalFlatList
      columnWrapperStyle={styles.row}
      contentContainerStyle={styles.grid}
      data={emojis}
      initialNumToRender={renderFullInitially ? emojis.length : undefined}
      keyExtractor={(emoji) => `unicode-${emoji}`}
      numColumns={COLUMNS}
      removeClippedSubviews={false}
      renderItem={({ item }) => <EmojiPickerListItem emoji={item} onSelectEmoji={onSelectEmoji} />}
    />
  );
}

const useStyles = createStyles(({ semantics }) => ({
  // Seven of them must fit the narrowest phone, however wide its emoji are.
  cell: { ...round, height: 48, flexShrink: 1, width: 48 },
  grid: { paddingBottom: primitives.spacingMd },
  row: { alignItems: 'center', height: ROW_HEIGHT, justifyContent: 'space-evenly' },
  selected: { backgroundColor: semantics.backgroundUtilitySelected },
}));
