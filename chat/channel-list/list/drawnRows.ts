/** Row indices from `first` up to, but without, `end`. */
export interface Span {
  first: number;
  end: number;
}

/** A slow device draws rows more slowly than a fling begins, and lives off these until the fling has slowed. */
const SCREENS_AHEAD = 3;
const SCREENS_BEHIND = 1;
/** Each draw costs a layout of its own; many more rows at once would show as a hitch. */
const ROWS_PER_DRAW = 3;

/** The rows to draw next: a few more where they are missed most, and none that are far away. Nothing when done. */
export function nextSpan(drawn: Span, screen: Span, count: number, isGoingDown: boolean): Span | undefined {
  const perScreen = screen.end - screen.first;
  const [above, below] = isGoingDown ? [SCREENS_BEHIND, SCREENS_AHEAD] : [SCREENS_AHEAD, SCREENS_BEHIND];
  const top = Math.max(0, screen.first - above * perScreen);
  const bottom = Math.min(count, screen.end + below * perScreen);
  const middle = Math.min(bottom, (screen.first + screen.end) >> 1);
  const isLeftBehind = drawn.end < screen.first || drawn.first > screen.end;
  const first = isLeftBehind ? middle : Math.max(drawn.first, top);
  const end = isLeftBehind ? middle : Math.min(drawn.end, bottom);

  const up = { first: Math.max(top, first - ROWS_PER_DRAW), end };
  const down = { first, end: Math.min(bottom, end + ROWS_PER_DRAW) };
  // Off screen only a whole batch, or the rest of the list, is worth a draw.
  const sides = [
    {
      span: down,
      isMissed: end < Math.min(screen.end, count),
      isDue: end < bottom && down.end === Math.min(count, end + ROWS_PER_DRAW),
    },
    {
      span: up,
      isMissed: first > screen.first,
      isDue: first > top && up.first === Math.max(0, first - ROWS_PER_DRAW),
    },
  ];
  if (!isGoingDown) sides.reverse();
  return (sides.find(({ isMissed }) => isMissed) ?? sides.find(({ isDue }) => isDue))?.span;
}
