import { eventually, say, textsOf, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

test('replies stay in their thread unless sent to the channel too, and are read while it is active', async () => {
  const { anna, annas, bens } = await family().pair();
  const parentMessage = await say(annas, 'parent');
  const parent_id = parentMessage.id;
  await say(bens, 'one', { parent_id });
  const thread = anna.client.threads.ensure({ channel: annas, parentMessage });
  expect(thread.messagePaginator.items).toBeUndefined();
  await thread.reload();
  await say(bens, 'two', { parent_id, show_in_channel: true });
  await eventually(() => textsOf(thread)).toEqual(['one', 'two']);
  expect(textsOf(annas)).toEqual(['parent', 'two']);
  expect(thread.messagePaginator.latestMessage).toBe(annas.messagePaginator.latestMessage);
  await eventually(() => thread.state.getLatestValue().replyCount).toBe(2);

  const unread = () => thread.state.getLatestValue().read[anna.id]?.unreadMessageCount;
  expect(unread()).toBe(2);
  thread.activate();
  expect(unread()).toBe(0);
  const onService = async () =>
    (await family().server.call(anna.person, 'getThread', { parent_id, message_limit: 1 })).read;
  await eventually(onService).toMatchObject({ unread_messages: 0 });
});

test('a new thread is unseen until the list is reloaded, which also loads its channel', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  threads.registerSubscriptions();
  await threads.reload();
  const { id } = await say(annas, 'parent');
  await say(bens, 'reply', { parent_id: id });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toEqual([id]);
  await threads.reload();
  expect(threads.state.getLatestValue().unseenThreadIds).toEqual([]);
  expect(threads.paginator.state.getLatestValue().items?.[0]).toBe(threads.get(id));

  const fresh = (await family().connect(anna.person)).client;
  await fresh.threads.reload();
  expect(textsOf(fresh.threads.get(id)!)).toEqual(['reply']);
  expect(fresh.threads.get(id)?.channel.data?.name).toBe('Family');
});
