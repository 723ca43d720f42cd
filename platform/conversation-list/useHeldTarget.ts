import { useCallback, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import type { FlatList } from 'react-native';
import type { ConversationListHandle, ConversationListProps } from './types';

/** Long enough for the rows around a target, and the pages beside them, to be laid out. */
const HOLD_MS = 2000;
/** So long a slow phone may take to begin its scroll to a target. Where there is nothing to scroll, none comes. */
const BEGINS_WITHIN_MS = 1500;
/** Long enough for the rest of the scroll, or for the next try. */
const PASSING_MS = 400;

interface Target {
  key: string;
  params: Parameters<ConversationListHandle['scrollToIndex']>[0];
  until: number;
}

/**
 * The toolkit's list aims at a row once, by guessed heights, and a page that arrives ends its scroll halfway.
 * So it aims again whenever its content changes, until the reader or its owner scrolls. Rows that only pass on the way
 * are not told of as visible. Returns the list's props.
 */
export function useHeldTarget<Item>({ ref, ...props }: Omit<ConversationListProps<Item>, 'layout'>) {
  type ShowRows = NonNullable<typeof props.onViewableItemsChanged>;
  const list = useRef<FlatList<Item>>(null);
  const target = useRef<Target>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latest = useRef(props);
  latest.current = props;
  const restsAt = useRef(0);
  const telling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const heldBack = useRef<Parameters<ShowRows>[0]>(undefined);

  function keys() {
    const { data, keyExtractor } = latest.current;
    return Array.from(data ?? [], (item, index) => keyExtractor?.(item, index) ?? String(index));
  }

  function aimAgain() {
    const { current } = target;
    if (!current || Date.now() > current.until) return;
    const index = keys().indexOf(current.key);
    if (index >= 0) list.current?.scrollToIndex({ ...current.params, index });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: `keys` reads only a ref
  useImperativeHandle(
    ref,
    (): ConversationListHandle => ({
      scrollToEnd(params) {
        target.current = undefined;
        list.current?.scrollToEnd(params);
      },
      scrollToIndex(params) {
        restsAt.current = Date.now() + BEGINS_WITHIN_MS;
        target.current = { key: keys()[params.index] ?? '', params, until: Date.now() + HOLD_MS };
        list.current?.scrollToIndex(params);
      },
      scrollToOffset(params) {
        target.current = undefined;
        list.current?.scrollToOffset(params);
      },
      setNativeProps: (native) => list.current?.setNativeProps(native),
    }),
    [],
  );

  const tell = useCallback(() => {
    clearTimeout(telling.current);
    const visible = heldBack.current;
    heldBack.current = undefined;
    if (visible) latest.current.onViewableItemsChanged?.(visible);
  }, []);

  useLayoutEffect(
    () => () => {
      clearTimeout(timer.current);
      // Whoever opens a chat, reads what is new and goes at once has seen it.
      tell();
    },
    [tell],
  );

  // The toolkit's list refuses another handler later.
  const onViewableItemsChanged = useCallback<ShowRows>(
    (visible) => {
      const tellAtRest = () => {
        const wait = restsAt.current - Date.now();
        // Another try may be under way by then.
        if (wait > 0) telling.current = setTimeout(tellAtRest, wait);
        else tell();
      };
      clearTimeout(telling.current);
      heldBack.current = visible;
      tellAtRest();
    },
    [tell],
  );

  const onContentSizeChange: typeof props.onContentSizeChange = (width, height) => {
    props.onContentSizeChange?.(width, height);
    clearTimeout(timer.current);
    // The rows tell their new places after the content has told its size.
    timer.current = setTimeout(aimAgain);
  };

  const onScroll: typeof props.onScroll = (event) => {
    if (restsAt.current > Date.now()) restsAt.current = Date.now() + PASSING_MS;
    props.onScroll?.(event);
  };

  const onScrollBeginDrag: typeof props.onScrollBeginDrag = (event) => {
    target.current = undefined;
    restsAt.current = 0;
    tell();
    props.onScrollBeginDrag?.(event);
  };

  return { ...props, onContentSizeChange, onScroll, onScrollBeginDrag, onViewableItemsChanged, ref: list };
}
