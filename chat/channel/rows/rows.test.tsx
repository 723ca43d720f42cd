/*
 * Checks in a browser what the rows between messages say, and that a long one fits the screen. The
 * day test goes through the hook that decides on a separator, moving the device between time
 * zones.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { makeMessage } from '../../../clients/chat/testing';
import { travelTo } from '../../../testing/travel';
import { render, renderHook } from '../../testing';
import { useMessageDateSeparator } from '../list/useMessageDateSeparator';
import { InlineDateSeparator } from './InlineDateSeparator';
import { InlineUnreadIndicator } from './InlineUnreadIndicator';
import { MessageSystem } from './MessageSystem';

// Covers both sides of the count's check: a missing count and zero share the label, and one and
// twelve take the singular and the plural.
test.each([
  [undefined, 'Unread Messages'],
  [0, 'Unread Messages'],
  [1, '1 unread message'],
  [12, '12 unread messages'],
])('the unread separator for %s says "%s"', (unreadCount, text) => {
  render(<InlineUnreadIndicator unreadCount={unreadCount} />);
  expect(page.getByTestId('inline-unread-indicator').element().textContent).toBe(text);
});

test('a day separator shows the day and speaks the full date', async () => {
  // Months count from zero, so 2 is March.
  render(<InlineDateSeparator date={new Date(2020, 2, 5)} />);
  await expect.element(page.getByLabelText('03/05/2020')).toHaveTextContent('March 5');
});

// The messages are from 10:00 and 12:00 UTC on 28 December. In Auckland, 13 hours ahead, that is
// 23:00 and 01:00 the next day, so a day begins between them. In Los Angeles, 8 hours behind, it
// is 02:00 and 04:00 of one day.
test('a day begins where it does in the zone into which the device has come', async () => {
  const [previousMessage, message] = [10, 12].map((hour) =>
    makeMessage({ created_at: Date.UTC(2026, 11, 28, hour) * 1e6 }),
  );
  await travelTo('Pacific/Auckland');
  const { result } = renderHook(() => useMessageDateSeparator({ message, previousMessage }));
  expect(result.current).toBeDefined();
  await travelTo('America/Los_Angeles');
  await expect.poll(() => result.current).toBeUndefined();
});

test('a long system message wraps, and its date stays on the screen', () => {
  render(<MessageSystem message={makeMessage({ text: 'Ben added Rose, '.repeat(12), type: 'system' })} />);
  const row = page.getByTestId('message-system').element();
  expect(row.children).toHaveLength(2);
  // Equal widths mean that nothing sticks out sideways.
  expect(row.scrollWidth).toBe(row.clientWidth);
});
