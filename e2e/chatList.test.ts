/*
 * Follows one member's chat list through new chats, new messages and the actions on its rows,
 * online and offline. Ann is the one with a page, while Ben and Cleo act directly on the server.
 * The steps form one story: each starts from the rows, mutes and blocks the earlier ones left
 * behind.
 */
import { randomUUID } from 'node:crypto';
import { expect, it } from 'vitest';
import type { TestPerson } from '../server/testing';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

it('a member watches the chat list change, and uses every action of its rows', async () => {
  const { server } = vinto;
  const [ann] = await vinto.family(['Ann']);
  const ben = await server.admit('Ben');
  const cleo = await server.admit('Cleo');
  const { page } = ann;
  const row = (title: string) =>
    page.getByTestId('channel-preview-button').filter({
      has: page.getByTestId('channel-preview-title').filter({ hasText: title }),
    });
  const showsRows = (...titles: string[]) =>
    expect.poll(() => page.getByTestId('channel-preview-title').allTextContents()).toEqual(titles);
  // Opens a row's menu, confirms if asked, and waits for the notice. The sheet must be gone before
  // returning, or it could cover the row that the next call clicks.
  const choose = async (title: string, label: string, notice: string, answer?: string) => {
    await row(title).click({ button: 'right' });
    await ann.press(label);
    if (answer) await ann.answer(answer);
    await ann.sees(page.getByTestId('notification-list').getByText(notice));
    await ann.seesNo(page.getByTestId('bottom-sheet'));
  };
  // With a name this makes a group that includes Cleo. Without one it makes a direct chat of two,
  // with no id given.
  const open = async (creator: TestPerson, name?: string) => {
    const request = {
      id: name,
      name,
      member_ids: [ann.account.id, ben.id, ...(name ? [cleo.id] : [])],
      message_limit: 1,
    };
    return (await server.call(creator, 'watchChannel', request)).channel.cid;
  };
  const say = (cid: string, text: string) =>
    server.call(ben, 'sendMessage', { cid, id: randomUUID(), content: { text } });

  await ann.sees('No conversations yet');
  const direct = await open(ben);
  await open(ben, 'Choir');
  await open(ann.account, 'Garden');
  await showsRows('Garden', 'Choir', 'Ben');
  await say(direct, 'Are you home?');
  // A new message lifts Ben's chat from the last place to the first.
  await showsRows('Ben', 'Garden', 'Choir');
  await ann.sees(row('Ben').getByLabel('1 unread'));

  await choose('Ben', 'Pin Chat', 'Channel pinned');
  await choose('Ben', 'Mute Chat', 'Channel muted');
  await choose('Ben', 'Mute User', 'Ben has been muted');
  await choose('Ben', 'Block User', 'User blocked', 'Block');
  // Ann has blocked Ben, so the server itself must refuse his message.
  await expect(say(direct, 'Hello?')).rejects.toThrow();

  // What is checked next has to come from the server, since the reload drops the page's state.
  await page.reload();
  await ann.sees(row('Ben').getByTestId('channel-preview-muted-icon'));
  await ann.seesNo(row('Ben').getByLabel('1 unread'));
  await choose('Ben', 'Unblock User', 'User unblocked');
  await choose('Ben', 'Unpin Chat', 'Channel unpinned');

  await ann.goOffline();
  await ann.sees('Reconnecting...');
  // Its row lies half under that strip.
  await ann.openChat('Ben');
  await ann.press('Back');
  // Offline the action must fail with a notice and leave the row in place. The same choice
  // succeeds once the connection is back.
  await choose('Choir', 'Leave Group', 'Failed to leave channel', 'Leave');
  await showsRows('Ben', 'Garden', 'Choir');
  await ann.goOnline();
  await ann.seesNo('Reconnecting...');

  await choose('Choir', 'Leave Group', 'Left channel', 'Leave');
  await choose('Garden', 'Delete Group', 'Channel deleted', 'Delete');
  await showsRows('Ben');
});
