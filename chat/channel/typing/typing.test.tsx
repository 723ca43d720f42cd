import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { FAMILY_CID, people } from '../../../clients/chat/testing';
import { openChannel, renderHook, renderInChannel } from '../../testing';
import { TypingIndicator } from './TypingIndicator';
import { TypingIndicatorContainer } from './TypingIndicatorContainer';
import { useTypingString } from './useTypingString';

const indicator = page.getByTestId('typing-indicator');

test('shows three of those who type and counts the rest, until they stop', async () => {
  const { service } = await renderInChannel(
    <TypingIndicatorContainer>
      <TypingIndicator />
    </TypingIndicatorContainer>,
  );
  const others = ['ben', 'rose', 'otto', 'zoe', 'max'];
  for (const id of others) service.type(FAMILY_CID, id);
  await expect.element(indicator).toHaveTextContent(/2$/);

  for (const id of others) service.type(FAMILY_CID, id, false);
  await expect.element(indicator).not.toBeInTheDocument();
});

test.each([
  { user: people.ben, parent_id: undefined, threadId: undefined, shown: 1 },
  { user: people.anna, parent_id: undefined, threadId: undefined, shown: 0 },
  { user: people.ben, parent_id: 'thread', threadId: undefined, shown: 0 },
  { user: people.ben, parent_id: 'thread', threadId: 'thread', shown: 1 },
  { user: people.ben, parent_id: undefined, threadId: 'thread', shown: 0 },
])('$user.id typing in $parent_id, seen from $threadId: $shown', async ({ shown, threadId, ...entry }) => {
  await renderInChannel(<TypingIndicatorContainer threadId={threadId} typing={{ entry }} />);
  expect(page.getByTestId('typing-indicator-container').elements()).toHaveLength(shown);
});

test('says who is typing', async () => {
  const { options, service } = await openChannel();
  const { result } = renderHook(useTypingString, options);
  expect(result.current).toBe('');

  service.type(FAMILY_CID, 'ben');
  await expect.poll(() => result.current).toBe(`${people.ben.name} is typing`);
  for (const id of ['anna', 'rose', 'otto']) service.type(FAMILY_CID, id);
  await expect.poll(() => result.current).toBe(`${people.ben.name} and 2 more are typing`);
});
