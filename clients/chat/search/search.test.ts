/*
 * Checks the message and people searches for paging, live changes, failures and the order of
 * answers. The first two tests work with connected family clients; the others use a fake service
 * whose requests can be held back, lost or made to fail, so that an answer and an event meet in a
 * chosen order. Each source has to be activated before it searches, and follows events only after
 * `registerSubscriptions`.
 */
import { onTestFinished } from 'vitest';
import { connectFakeClient, FAMILY_CID } from '../testing';
import { eventually, say, withRealFamily } from '../testing/realFamily';
import { MessageSearchSource } from './MessageSearchSource';
import { ChannelMemberSearchSource, UserSearchSource } from './peopleSources';
import type { SearchSource } from './SearchSource';

/**
 * Pages of two make three messages enough for a second page, and keeping old results lets a test
 * see what stands between two queries.
 */
const OPTIONS = { allowEmptySearchString: true, pageSize: 2, resetOnNewSearchQuery: false };
const family = withRealFamily();

const stateOf = <Item>(source: SearchSource<Item>) => source.state.getLatestValue();
const textsOf = (source: MessageSearchSource) => stateOf(source).items?.map(({ text }) => text);

async function onFake(options: object = OPTIONS) {
  const { client, service } = await connectFakeClient();
  onTestFinished(() => client.disconnectUser());
  await client.channel('messaging', 'family').watch();
  // The text "qx" finds all three messages, more than a page holds, while a full text finds one.
  const ids = ['qxa', 'qxb', 'qxc'].map((text) => service.say(FAMILY_CID, 'ben', text).id);
  const source = new MessageSearchSource(client, options);
  source.activate();
  return { client, ids, service, source };
}

test('messages come in pages, and follow what happens to them', async () => {
  const { anna, ben, annas, bens } = await family().pair();
  const sent = [await say(bens, 'One'), await say(bens, 'Two'), await say(bens, 'Three')];
  for (const message of sent) await ben.client.pinMessage(message);
  await say(bens, 'Not pinned');
  await annas.watch();
  const source = new MessageSearchSource(anna.client, OPTIONS);
  // The undefined values take away the default member and type conditions, which leaves the
  // channel and the pin to decide.
  source.messageSearchChannelFilters = { cid: annas.cid, members: undefined };
  source.messageSearchFilters = { pinned: true, type: undefined };
  source.activate();
  await source.search();
  expect([textsOf(source), stateOf(source).hasNext]).toEqual([['Three', 'Two'], true]);
  // Both calls share one load, so "Three" and "Two" are followed by a single "One". The search
  // after them has no further cursor and changes nothing.
  await Promise.all([source.search(), source.search()]);
  await source.search();
  expect([textsOf(source), stateOf(source).hasNext]).toEqual([['Three', 'Two', 'One'], false]);

  onTestFinished(source.registerSubscriptions());
  // "One" leaves by losing its pin and "Two" by its deletion, so "Three" is what remains.
  await ben.client.unpinMessage(sent[0]!);
  await ben.client.api.write('deleteMessage', { message_id: sent[1]!.id, mode: 'soft' });
  await eventually(() => textsOf(source)).toEqual(['Three']);
  await bens.removeMembers({ members: [ben.id] });
  await annas.delete();
  expect(textsOf(source)).toEqual([]);
});

test('people and members are searched by name, through the filter entries', async () => {
  const { anna, annas } = await family().pair();
  const { client } = await family().connect('Zoë');
  const users = new UserSearchSource(anna.client, OPTIONS);
  const generate = ({ searchQuery }: { searchQuery: string }) => ({ name: { $autocomplete: searchQuery } });
  // The keys of the entries play no part, only `enabled` does. If the second entry were read too,
  // the name asked for would be "N nobody".
  const members = new ChannelMemberSearchSource(annas, OPTIONS, {
    initialFilterConfig: {
      $or: { enabled: true, generate },
      off: { enabled: false, generate: () => generate({ searchQuery: 'nobody' }) },
    },
  });
  members.sort = [{ field: 'name', direction: -1 }];
  for (const source of [users, members]) source.activate();
  // Neither query is spelled like the names it must find: "zoe" lacks the accent of "Zoë", and "N"
  // stands inside "Ben" and "Anna".
  await Promise.all([users.search('zoe'), members.search('N')]);
  expect(stateOf(members)).toMatchObject({
    hasNext: false,
    items: [{ user: { name: 'Ben' } }, { user: { name: 'Anna' } }],
  });
  expect(stateOf(users).items).toMatchObject([{ name: 'Zoë' }]);
  onTestFinished(users.registerSubscriptions());
  // Going offline reaches the other client as an event with a user, which renews the item found
  // earlier without a new search.
  await client.disconnectUser();
  await eventually(() => stateOf(users).items).toMatchObject([{ online: false }]);
});

test('old results stay until the new come, and a late answer replaces nothing', async () => {
  const { service, source } = await onFake();
  await source.search('qxa');
  const answer = service.request.bind(service);
  const waiting: (() => void)[] = [];
  // Each request waits in `waiting` until the test releases it, and is answered by the service
  // only then.
  service.request = (name, body) => new Promise((done) => waiting.push(() => done(answer(name, body))));
  source.state.partialNext({ searchQuery: 'qxb' });
  const [older, newer] = [source.search('qxb'), source.search('qxc')];
  await eventually(() => waiting.length).toBe(2);
  expect([textsOf(source), stateOf(source).isLoading]).toEqual([['qxa'], true]);
  // The newer request is answered first. When the older answer follows, its results are no longer
  // the current ones, so it must leave the state alone.
  waiting[1]!();
  await newer;
  waiting[0]!();
  await older;
  expect([textsOf(source), stateOf(source).searchQuery]).toEqual([['qxc'], 'qxc']);
});

test('a deletion that overtakes an answer is not undone by it', async () => {
  const { ids, service, source } = await onFake();
  onTestFinished(source.registerSubscriptions());
  await source.search('qxc');
  const answer = service.request.bind(service);
  service.request = async (name, body) => {
    // The answer is taken before the removal and returned after it, so it still contains "qxc".
    // The event has emptied the shown list by then, and must also be laid over the late page of
    // "qxc" and "qxb", leaving "qxb".
    const stale = await answer(name, body);
    service.remove(ids[2]!);
    await eventually(() => textsOf(source)).toEqual([]);
    return stale;
  };
  await source.search('qx');
  expect(textsOf(source)).toEqual(['qxb']);
});

test('a failure keeps the results, and the next search makes up for it', async () => {
  const { service, source } = await onFake();
  await source.search('qxa');
  const mend = service.fail('searchMessages');
  await source.search('qxb');
  expect(stateOf(source)).toMatchObject({ isLoading: false, lastQueryError: expect.any(Error) });
  expect(textsOf(source)).toEqual(['qxa']);
  mend();
  // Without a text this repeats "qxb", since the failed query is already the current one. It has
  // no first page yet, so that page is loaded and not a second one.
  await source.search();
  expect([textsOf(source), stateOf(source).lastQueryError]).toEqual([['qxb'], undefined]);
});

test('a list that could not be fetched comes once the connection is back, and no other is asked for again', async () => {
  const { client, service, source } = await onFake();
  onTestFinished(source.registerSubscriptions());
  const mend = service.fail('searchMessages');
  await source.search('qx');
  mend();
  // The second time there is a further page, which only the reader may ask for.
  for (let time = 0; time < 2; time++) {
    client.emit({ type: 'connection.recovered' });
    await eventually(() => textsOf(source)).toHaveLength(2);
  }
  // One call failed and one made up for it. The second recovery finds a list in place and asks for
  // nothing.
  expect(service.callsOf('searchMessages')).toHaveLength(2);
});

test('a list whose request was lost with the connection comes, though that shows only once it is back', async () => {
  const { client, service, source } = await onFake();
  onTestFinished(source.registerSubscriptions());
  let lose = (_error: Error) => {};
  const lost = new Promise<never>((_resolve, reject) => (lose = reject));
  // Only the first request gets the lost promise; the spy passes later ones on to the service.
  const request = vi.spyOn(service, 'request').mockReturnValueOnce(lost);
  const searching = source.search('qx');
  await eventually(() => request.mock.calls).toHaveLength(1);
  // Nothing has failed yet at this moment, so the recovery has to wait for the running load and
  // ask again once it rejects.
  client.emit({ type: 'connection.recovered' });
  lose(new Error('Lost.'));
  await searching;
  await eventually(() => textsOf(source)).toHaveLength(2);
});

test('a key without a value takes a default away, and an unknown one fails the search', async () => {
  // Without options the empty query gives an empty list and sends no request, and a new query
  // clears the old items at once.
  const { service, source } = await onFake({});
  await source.search('');
  expect([textsOf(source), service.callsOf('searchMessages')]).toEqual([[], []]);
  const searching = source.search('qx');
  expect(textsOf(source)).toBeUndefined();
  await searching;
  source.messageSearchChannelFilters = { members: undefined };
  source.messageSearchFilters = { type: undefined };
  // The text is the same as before, but a given text begins a new query each time, so the changed
  // filters are used.
  await source.search('qx');
  expect(service.callsOf('searchMessages').map(({ member_ids, type }) => [member_ids, type])).toEqual([
    [['anna'], 'regular'],
    [undefined, undefined],
  ]);
  // `Object.assign` gets a key past the type check. The search still resolves, and the error in
  // the state names the refused key.
  Object.assign(source.messageSearchFilters, { 'user.id': 'ben' });
  await source.search('qx');
  expect(stateOf(source).lastQueryError?.message).toContain('user.id');
});
