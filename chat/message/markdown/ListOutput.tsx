/*
 * Draws each item as a row of its bullet and its content, and nested blocks through `output`,
 * which is handed a state that marks them as within a list.
 */
import { StyleSheet, Text, View } from 'react-native';
import { drawEach } from './drawEach';
import type { MarkdownNode, MarkdownOutputProps } from './types';
import { getOpposedDirection } from './words';

const BLOCK_TYPES = ['list', 'sublist', 'paragraph'];

/** A list with bullets or numbers. */
export function ListOutput({ node, output, state, styles }: MarkdownOutputProps) {
  // Numbers count up from `start`: 3 gives "3. ", then "4. ".
  const { items = [], ordered, start = 1 } = node;
  const bulletStyle = [styles.text, ordered ? styles.listItemNumber : styles.listItemBullet];
  const rows = drawEach(items, (item, index) => (
    <View style={styles.listRow} testID="list-item">
      <Text style={[own.bullet, bulletStyle]}>{ordered ? `${start + index}. ` : '• '}</Text>
      {item && <Item item={item} output={output} state={state} styles={styles} />}
    </View>
  ));
  return <View style={state.withinList ? styles.sublist : styles.list}>{rows}</View>;
}

// A nested list stands under the item's text and not in it: inside a text, a phone gives a view no width to wrap in.
function Item({ item, output, state, styles }: Omit<MarkdownOutputProps, 'node'> & { item: MarkdownNode[] }) {
  // Everything from the first block on goes below the words, inline nodes behind it included.
  // Without a block the index is -1 and the whole item is words.
  const firstBlock = item.findIndex(({ type }) => BLOCK_TYPES.includes(type));
  const words = firstBlock < 0 ? item : item.slice(0, firstBlock);
  const textStyle = [styles.text, styles.listItemText, getOpposedDirection(words)];
  if (firstBlock < 0) return <Text style={textStyle}>{output(words, state)}</Text>;
  return (
    <View style={own.column}>
      <Text style={[textStyle, own.aboveList]}>{output(words, state)}</Text>
      {output(item.slice(firstBlock), { ...state, withinList: true })}
    </View>
  );
}

/**
 * The bullet keeps its width while the column gives way, so long text wraps beside it.
 */
const own = StyleSheet.create({
  aboveList: { marginBottom: 0 },
  bullet: { flexShrink: 0 },
  column: { flexShrink: 1 },
});
