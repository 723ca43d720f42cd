import { useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';
import { isRightToLeft } from '../../../platform';
import { useLazyRef } from '../../root/view-hooks/useLazyRef';
import { planRemoval, type RowMeasures } from './planRemoval';

/** Outlasts the scroll that follows a removal. */
const SPACER_MS = 320;

/**
 * Scrolls a row to a cell that was added, and back smoothly after a removal. Until that scroll has ended a spacer
 * keeps the content as wide as it was: without it the platform would jump to the new end at once.
 */
export function useSteadyRow(ids: string[]) {
  const ref = useRef<ScrollView>(null);
  const measures = useLazyRef<RowMeasures>(() => ({
    contentWidth: 0,
    offset: 0,
    viewportWidth: 0,
    widths: new Map(),
  })).current;
  const countInView = useRef(0);
  const [drawn, setDrawn] = useState(ids);
  const [gap, setGap] = useState<{ target: number; width: number }>();
  const spacerWidth = gap?.width ?? 0;
  // The platforms do not agree on what an offset means from right to left.
  const canScroll = !isRightToLeft();

  if (drawn.join() !== ids.join()) {
    const { removedWidth, target } = planRemoval(drawn, ids, measures);
    setDrawn(ids);
    if (removedWidth && canScroll) setGap({ target, width: spacerWidth + removedWidth });
  }

  useEffect(() => {
    if (!gap) return;
    ref.current?.scrollTo({ x: gap.target });
    const timer = setTimeout(() => setGap(undefined), SPACER_MS);
    return () => clearTimeout(timer);
  }, [gap]);

  return {
    measureCell: (id: string) => (event: LayoutChangeEvent) =>
      measures.widths.set(id, event.nativeEvent.layout.width),
    scrollProps: {
      onContentSizeChange(width: number) {
        measures.contentWidth = width - spacerWidth;
        if (ids.length > countInView.current && canScroll) ref.current?.scrollToEnd();
        countInView.current = ids.length;
      },
      onLayout(event: LayoutChangeEvent) {
        measures.viewportWidth = event.nativeEvent.layout.width;
      },
      onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
        measures.offset = event.nativeEvent.contentOffset.x;
      },
      ref,
    },
    spacerWidth,
  };
}
