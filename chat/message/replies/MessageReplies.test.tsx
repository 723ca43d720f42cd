/*
 * The replies link is checked by its accessible name, in singular and plural, and by the thread it
 * opens.
 */
import { page } from 'vitest/browser';
import { makeMessage, people } from '../../../clients/chat/testing';
import { renderMessage } from '../../testing';

test.each([
  [1, [], '1 Reply'],
  [7, [people.ben, people.rose, people.otto, people.zoe], '7 Replies'],
])('the link to %i replies opens their thread', async (reply_count, thread_participants, name) => {
  const onThreadSelect = vi.fn();
  const message = makeMessage({ reply_count, thread_participants });
  await renderMessage({ message, onThreadSelect });

  await page.getByRole('button', { name }).click();

  // Comparing the whole list of ids also proves that one click selects the thread just once.
  expect(onThreadSelect.mock.calls.map(([thread]) => thread.id)).toEqual([message.id]);
});
