/*
 * Turns the list's measurements into the events its owner listens for, and remembers what was last
 * told so that unchanged values stay silent. Sizes, offset and nearness to either end are compared
 * with the previous measurements, and viewable rows with the previous tokens. Drag phases keep no
 * state and go straight to the handler of the same name.
 */
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent, ViewToken } from 'react-native';
import type { ConversationListProps } from '../types';
import { type Sight, viewableRows } from './sight';
import type { DragPhase } from './watchDragging';

const DEFAULT_SCREENS_TO_END = 2;

export interface Metrics {
  contentHeight: number;
  height: number;
  offset: number;
  width: number;
}

function scrollEvent({ contentHeight, height, offset, width }: Metrics) {
  const nativeEvent = {
    contentOffset: { x: 0, y: offset },
    contentSize: { height: contentHeight, width },
    layoutMeasurement: { height, width },
  };
  return { nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>;
}

/** Tells the list's owner what has changed, in the events of the toolkit's list. */
export class Reporter<Item> {
  private told: Metrics = { contentHeight: 0, height: 0, offset: 0, width: 0 };
  /** The content's height when each end was told of: the toolkit tells once for each. */
  private readonly reachedAt: { end?: number; start?: number } = {};
  private viewable: ViewToken<Item>[] = [];

  tellDrag(props: ConversationListProps<Item>, phase: DragPhase, metrics: Metrics): void {
    props[phase]?.(scrollEvent(metrics));
  }

  tellMetrics(props: ConversationListProps<Item>, metrics: Metrics): void {
    const { told } = this;
    const { contentHeight, height, offset, width } = metrics;
    // Has to come before the calls to `hasReached`, which reads the heights from here; the local
    // `told` still holds the earlier values for the comparisons below.
    this.told = metrics;
    if (height !== told.height || width !== told.width) {
      props.onLayout?.({ nativeEvent: { layout: { height, width, x: 0, y: 0 } } } as LayoutChangeEvent);
    }
    if (contentHeight !== told.contentHeight) props.onContentSizeChange?.(width, contentHeight);
    if (offset !== told.offset) props.onScroll?.(scrollEvent(metrics));

    const distanceFromEnd = contentHeight - height - offset;
    if (this.hasReached('end', distanceFromEnd, props.onEndReachedThreshold))
      props.onEndReached?.({ distanceFromEnd });
    if (this.hasReached('start', offset, props.onStartReachedThreshold))
      props.onStartReached?.({ distanceFromStart: offset });
  }

  /**
   * With a height of 800 and no threshold given, a distance of up to 1600 is near. If that was
   * told at a content height of 3000, it is told again once the content has another height, or
   * after the distance has been above 1600 in between.
   */
  private hasReached(end: 'end' | 'start', distance: number, screens?: number | null): boolean {
    const { contentHeight, height } = this.told;
    const isNear = distance <= (screens ?? DEFAULT_SCREENS_TO_END) * height;
    const isNew = isNear && this.reachedAt[end] !== contentHeight;
    this.reachedAt[end] = isNear ? contentHeight : undefined;
    return isNew;
  }

  tellViewable(
    { data, onViewableItemsChanged, viewabilityConfig }: ConversationListProps<Item>,
    sight: Sight,
  ) {
    const before = this.viewable;
    const now = viewableRows(sight, viewabilityConfig).map((index) => ({
      index,
      isViewable: true,
      item: data?.[index] as Item,
      key: sight.rows.keyAt(index),
    }));
    // The index counts too: a new row 0 moves the others up by one, so the owner gets fresh tokens
    // even if the same keys stay in view, with `changed` then empty.
    const isAsBefore = ({ index, key }: ViewToken<Item>, place: number) =>
      before[place]?.key === key && before[place].index === index;
    if (now.length === before.length && now.every(isAsBefore)) return;

    this.viewable = now;
    // Rows that left keep the item and index they were last told with, since they may no longer be
    // in the data.
    const gone = without(before, now).map((token) => ({ ...token, isViewable: false }));
    onViewableItemsChanged?.({ changed: [...without(now, before), ...gone], viewableItems: now });
  }
}

const without = <Item>(tokens: ViewToken<Item>[], others: ViewToken<Item>[]) =>
  tokens.filter(({ key }) => !others.some((other) => other.key === key));
