import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { makeMessage } from '../../../clients/chat/testing';
import { render } from '../../testing';
import { InlineDateSeparator } from './InlineDateSeparator';
import { InlineUnreadIndicator } from './InlineUnreadIndicator';
import { MessageSystem } from './MessageSystem';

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
  render(<InlineDateSeparator date={new Date(2020, 2, 5)} />);
  await expect.element(page.getByLabelText('03/05/2020')).toHaveTextContent('March 5');
});

test('a long system message wraps, and its date stays on the screen', () => {
  render(<MessageSystem message={makeMessage({ text: 'Ben added Rose, '.repeat(12), type: 'system' })} />);
  const row = page.getByTestId('message-system').element();
  expect(row.children).toHaveLength(2);
  expect(row.scrollWidth).toBe(row.clientWidth);
});
