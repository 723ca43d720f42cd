import { StrictMode } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { connectClient, render } from '../../chat/testing';
import { directCid, ME } from '../../clients/chat/testing';
import { HiddenProvider } from '../hiddenMessages';
import { alertButton } from '../testing/browser';
import { ANN } from '../testing/records';
import { ChatList } from './ChatList';

async function setUp() {
  const { client, service } = await connectClient();
  const list = (hiddenIds: string[] = []) => (
    <StrictMode>
      <HiddenProvider value={new Set(hiddenIds)}>
        <ChatList client={client} me={{ ...ANN, id: ME.id }} open={() => {}} onListed={() => {}} />
      </HiddenProvider>
    </StrictMode>
  );
  const { rerender } = render(list(), { client });
  await expect.element(page.getByText('Summer trip', { exact: true })).toBeVisible();
  return { list, rerender, service };
}

it('shows no words of a hidden last message, nor older ones in their place', async () => {
  const { list, rerender, service } = await setUp();
  const { id } = service.say(directCid('ben'), 'ben', 'A secret');
  await expect.element(page.getByText('A secret')).toBeVisible();

  rerender(list([id]));
  await expect.element(page.getByText('A secret')).not.toBeInTheDocument();
  expect(page.getByText('I bought some yesterday').query()).toBeNull();

  service.say(directCid('ben'), 'ben', 'Something new');
  await expect.element(page.getByText('Something new')).toBeVisible();
});

it('comes back from another screen with what happened meanwhile, without waiting for the service', async () => {
  const { list, rerender, service } = await setUp();
  rerender(null);
  await expect.element(page.getByText('Summer trip', { exact: true })).not.toBeInTheDocument();
  service.hold('queryChannels');
  service.say('messaging:trip', 'zoe', 'Pack your boots');

  rerender(list());
  await expect
    .element(page.getByTestId('channel-preview-button').first())
    .toHaveTextContent('Pack your boots');
});

it('tells the chat with somebody who was removed from a new one of the same name', async () => {
  const { service } = await setUp();
  await expect.element(page.getByText('I bought some yesterday')).toBeVisible();
  service.removeUser('ben');
  await expect.element(page.getByText('No longer in Vinto')).toBeVisible();
  expect(page.getByText('I bought some yesterday').query()).toBeNull();
});

it.each([
  ['Summer trip', 'Leave Group', 'Someone in the group must add you back.'],
  ['Ben Berg', 'Leave Chat', 'It is back as soon as one of you opens it again.'],
  ['Just me', 'Leave Group', 'Nobody else is in it, so it will not come back.'],
  ['Just me', 'Delete Group', /^All its messages are deleted for everyone/],
])('says in "%s" before "%s" what will happen', async (name, leave, truth) => {
  const { service } = await setUp();
  service.addChat({ name: 'Just me', with: [] });
  await page.getByText(name, { exact: true }).first().click({ button: 'right' });
  await page.getByText(leave).click();
  await expect.element(page.getByText(truth)).toBeVisible();
  await alertButton('Cancel').click();
});
