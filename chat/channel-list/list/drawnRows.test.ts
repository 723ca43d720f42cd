/*
 * Plays a list through to rest: each case feeds the result of `nextSpan` back in until it returns
 * nothing, then checks what is drawn. The screen stays still meanwhile, so the loop must come to
 * an end by itself.
 */
import { nextSpan, type Span } from './drawnRows';

const span = (first: number, end: number): Span => ({ first, end });

test.each([
  ['at the top', span(0, 10), span(0, 10), 500, true],
  ['after a jump down', span(0, 40), span(300, 310), 500, true],
  ['after a jump to the top', span(290, 340), span(0, 10), 500, false],
  ['at the end', span(450, 489), span(490, 501), 500, true],
  ['with fewer rows than a screen', span(0, 1), span(0, 10), 2, true],
  ['after the list has shrunk', span(290, 340), span(20, 30), 30, false],
])(
  '%s the screen is covered a few rows at a time, and drawing ends',
  (_, start, screen, count, isGoingDown) => {
    let drawn = start;
    for (let draws = 0; ; draws++) {
      const next = nextSpan(drawn, screen, count, isGoingDown);
      if (!next) break;
      // Without the 0, spans that do not touch would give a negative overlap. After the jump down,
      // 0–40 is followed by 305–308: nothing is kept, and all 3 rows count as new.
      const kept = Math.max(0, Math.min(drawn.end, next.end) - Math.max(drawn.first, next.first));
      expect(next.end - next.first - kept).toBeLessThanOrEqual(3);
      expect(draws).toBeLessThan(30);
      drawn = next;
    }
    expect(drawn.first).toBeLessThanOrEqual(screen.first);
    expect(drawn.end).toBeGreaterThanOrEqual(Math.min(screen.end, count));
    // The screen itself, one behind and three ahead make five; with the tallest screen here, 11
    // rows, that is 55.
    expect(drawn.end - drawn.first).toBeLessThanOrEqual(55);
  },
);
