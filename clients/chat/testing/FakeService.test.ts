/*
 * Runs a client against the service in memory and checks that both agree on chat order, unread
 * counts, paging and catching up. Each test gets a client and a service of its own from `connect`,
 * which also sees to the disconnecting. What people say is put straight into the service and
 * reaches the client later, hence the polling.
 */
import { ChannelPaginator } from '../channels/ChannelPaginator';
import { connectFakeClient, directCid, FAMILY_CID, fillHistory } from '.';

async function connect() {
  const setup = await connectFakeClient();
  onTestFinished(() => setup.client.disconnectUser());
  return setup;
}

test('the family has its chats, newest first, with their unread messages', async () => {
  const { client, service } = await connect();
  const paginator = new ChannelPaginator({ client, id: 'chats' });
  client.channelManager.insertPaginator({ paginator });
  client.channelManager.registerSubscriptions();
  await paginator.reload();
  const rows = () => paginator.state.getLatestValue().items!.map((chat) => [chat.cid, chat.countUnread()]);
  expect(rows()).toEqual([
    [FAMILY_CID, 2],
    [directCid('ben'), 0],
    [directCid('rose'), 1],
    ['messaging:trip', 0],
  ]);
  const cid = service.addChat({ with: ['max'] });
  service.say(cid, 'max', 'Hi');
  await expect.poll(() => rows()[0]).toEqual([cid, 1]);
});

test('a long history is paged through in both directions without gaps', async () => {
  const { service, open } = await connect();
  const cid = service.addChat({ with: ['max'] });
  const ids = fillHistory(service, cid, 200).map(({ id }) => id);
  const { messagePaginator: list } = await open(cid);
  // Starts in the middle, at the 91st of 200 messages, so that there is something left to load on
  // both sides.
  await list.jumpToMessage(ids[90]!, { focusReason: 'jump-to-message', focusSignalTtlMs: 1 });
  while (list.hasMoreTail) await list.toTail();
  while (list.hasMoreHead) await list.toHead();
  expect(list.state.getLatestValue().items?.map(({ id }) => id)).toEqual(ids);
});

test('what is said while the connection is cut arrives afterwards', async () => {
  const { client, service, open } = await connect();
  const channel = await open();
  service.cut();
  // The message below must be said after the client has noticed the cut, or it would not test the
  // catching up.
  await expect.poll(() => client.wsConnection.state.getLatestValue().isHealthy).toBe(false);
  service.react(service.say(FAMILY_CID, 'otto', 'Anyone there?').id, 'rose', 'haha');
  service.restore();
  await expect
    .poll(() => channel.messagePaginator.latestMessage)
    .toMatchObject({ text: 'Anyone there?', reaction_groups: { haha: { count: 1 } } });
  // Two were unread from the start and one is new; the reaction does not count.
  expect(channel.countUnread()).toBe(3);
});
