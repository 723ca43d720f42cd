import { StyleSheet, Text, View } from 'react-native';
import { drawEach } from './drawEach';
import type { MarkdownNode, MarkdownOutputProps } from './types';
import { getOpposedDirection } from './words';

/** Keeps an empty cell as high as its neighbours. */
const BLANK = '\u00A0';

/** A table, drawn column by column so that each is as wide as its widest cell. */
export function MarkdownTable({ node: { cells = [], header = [] }, ...drawing }: MarkdownOutputProps) {
  const columns = drawEach(header, (heading, column) => (
    <MarkdownTableColumn {...drawing} items={[heading, ...cells.map((row) => row[column] ?? [])]} />
  ));
  return <View style={drawing.styles.table}>{columns}</View>;
}

interface MarkdownTableColumnProps extends Omit<MarkdownOutputProps, 'node'> {
  /** The header cell first. */
  items: MarkdownNode[][];
}

function MarkdownTableColumn({
  items: [heading = [], ...body],
  output,
  state,
  styles,
}: MarkdownTableColumnProps) {
  const draw = (cell: MarkdownNode[]) => (cell.length ? output(cell, state) : BLANK);
  const rows = drawEach(body, (cell) => (
    <View style={styles.tableRow}>
      <Text style={[styles.text, styles.tableRowCell, getOpposedDirection(cell)]}>{draw(cell)}</Text>
    </View>
  ));
  return (
    <View style={own.column}>
      <View style={styles.tableHeader}>
        <Text style={[styles.text, styles.tableHeaderCell, getOpposedDirection(heading)]}>
          {draw(heading)}
        </Text>
      </View>
      {rows}
    </View>
  );
}

// A column never shrinks: a cell that wrapped would push those under it out of their rows.
const own = StyleSheet.create({ column: { flexGrow: 1 } });
