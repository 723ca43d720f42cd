import {
  type ComponentType,
  isValidElement,
  memo,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type ListRenderItem, StyleSheet, View, type ViewStyle } from 'react-native';
import type { ConversationListProps } from '../types';
import { ListEngine } from './ListEngine';
import { RowLayout } from './RowLayout';

const NO_SEPARATORS = { highlight() {}, unhighlight() {}, updateProps() {} };
/** Margins inside a row count towards its height, and its layout is no concern of its neighbours. */
const ROW_STYLE = { contain: 'layout style', display: 'flow-root' };

const styles = StyleSheet.create({
  scroller: {
    flex: 1,
    flexDirection: 'column-reverse',
    // The ring that shows the Tab key's place would lie outside the screen.
    outlineOffset: -3,
    overflowAnchor: 'none',
    overflowX: 'hidden',
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    willChange: 'scroll-position',
  } as unknown as ViewStyle,
  still: { overflowY: 'hidden' } as ViewStyle,
  withoutBar: { scrollbarWidth: 'none' } as ViewStyle,
  track: { justifyContent: 'flex-end' },
  content: { display: 'block' } as unknown as ViewStyle,
});

type End = ComponentType | ReactElement | null | undefined;

const drawEnd = (End: End) => (!End || isValidElement(End) ? End : <End />);

interface RowProps<Item> {
  /** Another one draws the row again. */
  extraData: unknown;
  index: number;
  item: Item;
  onMount: (key: string, element: HTMLElement) => () => void;
  renderItem: ListRenderItem<Item> | null | undefined;
  rowKey: string;
  /** Stands between this row and the one above. */
  Separator?: End;
}

function PlainRow<Item>({ index, item, onMount, renderItem, rowKey, Separator }: RowProps<Item>) {
  const ref = useCallback((element: HTMLDivElement) => onMount(rowKey, element), [onMount, rowKey]);
  return (
    <div ref={ref} style={ROW_STYLE}>
      {drawEnd(Separator)}
      {renderItem?.({ index, item, separators: NO_SEPARATORS })}
    </div>
  );
}

const Row = memo(PlainRow) as typeof PlainRow;

/** The drawn rows in reading order, with empty space for all others. */
function withGaps(rows: RowLayout, drawnKeys: string[], drawRow: (index: number) => ReactNode) {
  const indices = drawnKeys.flatMap((key) => rows.indexOf(key) ?? []).sort((one, other) => other - one);
  const parts: ReactNode[] = [];
  let above = rows.count;
  for (const index of [...indices, -1]) {
    const height = rows.startOf(above) - rows.startOf(index + 1);
    // Keyed by the row above it: a gap that changed its place among the rows would make React move them.
    if (height > 0) parts.push(<div key={`gap below ${rows.keyAt(above)}`} style={{ height }} />);
    if (index >= 0) parts.push(drawRow(index));
    above = index;
  }
  return parts;
}

const elementOf = ({ current }: RefObject<View | null>) => current as unknown as HTMLElement;

/**
 * An inverted list that draws only the rows near the screen. Nothing is mirrored: the rows stand in reading
 * order, so selection, keys, the wheel and screen readers work as on any page.
 */
export function BottomUpList<Item>(props: ConversationListProps<Item>) {
  // The engine reports layout and scrolling. Of the rest, a view takes what it knows.
  const { data, keyExtractor, onLayout: _, onScroll: __, renderItem, ...viewProps } = props;
  const scroller = useRef<View>(null);
  const track = useRef<View>(null);
  const content = useRef<View>(null);
  const header = useRef<View>(null);
  const [drawnKeys, setDrawnKeys] = useState<string[]>([]);
  const [engine] = useState(() => new ListEngine(props, setDrawnKeys));

  const rows = useMemo(() => {
    const keys = Array.from(data ?? [], (item, index) => keyExtractor?.(item, index) ?? String(index));
    return new RowLayout(keys, engine.rows);
  }, [data, engine, keyExtractor]);

  useLayoutEffect(
    () =>
      engine.attach({
        content: elementOf(content),
        header: elementOf(header),
        scroller: elementOf(scroller),
        track: elementOf(track),
      }),
    [engine],
  );
  useLayoutEffect(() => engine.commit(props, rows, drawnKeys));
  useImperativeHandle(props.ref, () => engine, [engine]);

  // The styles of an inverted list are meant upside down: its top is the newest end.
  const { paddingBottom, paddingTop, ...contentStyle } =
    StyleSheet.flatten(props.contentContainerStyle) ?? {};
  return (
    <View
      tabIndex={0}
      {...viewProps}
      ref={scroller}
      style={[
        styles.scroller,
        props.showsVerticalScrollIndicator === false && styles.withoutBar,
        props.scrollEnabled === false && styles.still,
        props.style,
      ]}
    >
      <View ref={track} style={styles.track}>
        <View ref={content} style={[styles.content, contentStyle]}>
          <View style={[{ paddingTop: paddingBottom }, props.ListFooterComponentStyle]}>
            {drawEnd(props.ListFooterComponent)}
          </View>
          {rows.count === 0 && drawEnd(props.ListEmptyComponent)}
          {withGaps(rows, drawnKeys, (index) => (
            <Row
              extraData={props.extraData}
              index={index}
              item={data?.[index] as Item}
              key={rows.keyAt(index)}
              onMount={engine.addRow}
              renderItem={renderItem}
              rowKey={rows.keyAt(index)}
              Separator={index < rows.count - 1 ? props.ItemSeparatorComponent : undefined}
            />
          ))}
          <View ref={header} style={[{ paddingBottom: paddingTop }, props.ListHeaderComponentStyle]}>
            {drawEnd(props.ListHeaderComponent)}
          </View>
        </View>
      </View>
    </View>
  );
}
