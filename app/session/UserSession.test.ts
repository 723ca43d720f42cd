import type { MeRecord } from '../../clients/protocol';
import { pending } from '../../testing/pending';
import { ServerError } from '../circle/ServerError';
import { createSaved } from '../circle/saved';
import { ANN, BEN, CLEO } from '../testing/records';
import { createTestStorage } from '../testing/storage';
import { UserSession } from './UserSession';

const ENDED = new ServerError(401, 'Ended.');
const OFFLINE = new ServerError(0, 'Offline.');
const REMOVED = new ServerError(401, 'Ended.', true);
const SIGNED_OUT = 'You were signed out. Ask the admin for a code.';
const NOBODY = { loading: false, user: undefined, signOutNote: '' };
const BEN_STORED = { 'vinto.session': 'bens', 'vinto.me': JSON.stringify(BEN), 'vinto.dravelKey': 'key' };

function setUp(stored: Record<string, string | Error> = BEN_STORED) {
  const { storage, entries } = createTestStorage(stored);
  const saved = createSaved(storage);
  const server = { me: vi.fn(async () => BEN), signOut: vi.fn(async () => ({})) };
  const onMemberLeaves = vi.fn(async () => {});
  const session = new UserSession(server, saved, onMemberLeaves);

  /** Starts a refresh that is answered when the test says so. */
  async function slowRefresh() {
    const answer = pending<MeRecord>();
    const asked = pending();
    server.me.mockImplementationOnce(() => {
      asked.resolve();
      return answer.promise;
    });
    const done = session.refresh();
    await asked.promise;
    return (outcome: MeRecord | Error) => {
      if (outcome instanceof Error) answer.reject(outcome);
      else answer.resolve(outcome);
      return done;
    };
  }

  return {
    storage,
    entries,
    saved,
    server,
    session,
    slowRefresh,
    onMemberLeaves,
    state: () => session.state.getLatestValue(),
  };
}

test('the user is stored without the token, and stays the identical record while only the token changes', async () => {
  const { session, server, state, entries } = setUp({ 'vinto.session': 'bens' });
  server.me
    .mockResolvedValueOnce({ ...BEN, chatToken: 't1' })
    .mockResolvedValueOnce({ ...BEN, chatToken: 't2' });
  await session.refresh();
  const { user } = state();
  await session.refresh();
  expect(user).toEqual({ ...BEN, chatToken: 't1' });
  expect(state().user).toBe(user);
  expect(entries['vinto.me']).toBe(JSON.stringify(BEN));
});

test('an ended session is forgotten with a note, which the next sign-in takes away', async () => {
  const { session, server, saved, state, entries } = setUp();
  server.me.mockRejectedValueOnce(ENDED);
  await session.refresh();
  expect(state()).toEqual({ ...NOBODY, signOutNote: SIGNED_OUT });
  expect(entries).toEqual({ 'vinto.dravelKey': 'key' });

  await saved.setSession('fresh');
  await session.refresh();
  expect(state()).toEqual({ ...NOBODY, user: BEN });
});

test.each([
  ['an admin', ANN, ENDED, 'Sign in with your setup key.'],
  ['a removed member', BEN, REMOVED, 'Ask to join again.'],
  ['someone whose request was forgotten', CLEO, ENDED, 'Ask to join again.'],
])('%s reads of their own way back', async (_name, user, ended, advice) => {
  const { session, server, state } = setUp({ ...BEN_STORED, 'vinto.me': JSON.stringify(user) });
  server.me.mockRejectedValueOnce(ended);
  await session.refresh();
  expect(state().signOutNote).toBe(`You were signed out. ${advice}`);
});

test.each([OFFLINE, new ServerError(500, 'Broken.')])(
  'after "$message" the stored user holds',
  async (failure) => {
    const { session, server, state, entries } = setUp();
    server.me.mockRejectedValue(failure);
    await session.refresh();
    expect(state()).toEqual({ ...NOBODY, user: BEN });
    expect(entries).toEqual(BEN_STORED);
  },
);

describe.each([
  ['success', BEN],
  ['401', ENDED],
  ['failure', OFFLINE],
])('a late %s', (_name, outcome) => {
  test('leaves a fresh session and its user alone', async () => {
    const { session, server, saved, slowRefresh, state, entries } = setUp();
    const answer = await slowRefresh();
    await saved.setSession('anns');
    server.me.mockResolvedValue(ANN);
    await session.refresh();
    await answer(outcome);
    expect(state()).toEqual({ ...NOBODY, user: ANN });
    expect(entries).toMatchObject({ 'vinto.session': 'anns', 'vinto.me': JSON.stringify(ANN) });
  });

  test('changes nothing after a sign-out', async () => {
    const { session, slowRefresh, state, entries } = setUp();
    const answer = await slowRefresh();
    await session.signOut();
    await answer(outcome);
    expect(state()).toEqual(NOBODY);
    expect(entries).toEqual({ 'vinto.dravelKey': 'key' });
  });
});

test("a 401 caused by the user's own sign-out is not reported as a forced one", async () => {
  const { session, server, state } = setUp();
  await session.refresh();
  const told = pending<object>();
  server.signOut.mockReturnValue(told.promise);
  const signedOut = session.signOut();
  server.me.mockRejectedValue(ENDED);
  await session.refresh();
  told.resolve({});
  await signedOut;
  expect(state()).toEqual(NOBODY);
});

test.each([
  ['an unreadable user', { 'vinto.me': new Error('No key.') }],
  ['a user that is no JSON', { 'vinto.me': '{"id":' }],
  ['a user that is no record of one', { 'vinto.me': '[1]' }],
])('%s counts as absent, and loading ends', async (_name, damage) => {
  const { session, server, state } = setUp({ ...BEN_STORED, ...damage });
  server.me.mockRejectedValue(OFFLINE);
  await session.refresh();
  expect(state()).toMatchObject(NOBODY);
});

test('a session that cannot be read for a while signs nobody out', async () => {
  const { session, storage, state, server, onMemberLeaves } = setUp();
  await session.refresh();
  const reading = vi.spyOn(storage, 'get').mockRejectedValue(new Error('The disk is full.'));
  await session.refresh();
  expect(state().user).toEqual(BEN);
  expect(onMemberLeaves).not.toHaveBeenCalled();

  server.me.mockRejectedValue(ENDED);
  await session.refresh();
  await session.refresh();
  expect(state()).toEqual({ ...NOBODY, signOutNote: SIGNED_OUT });
  expect(reading).toHaveBeenCalled();
});

test('a start that cannot read the session asks nobody to join, and goes on as soon as it can', async () => {
  const { session, state, server, entries } = setUp({ ...BEN_STORED, 'vinto.session': new Error('Busy.') });
  await session.refresh();
  expect(state()).toMatchObject({ loading: false, user: undefined, unknownNote: expect.any(String) });
  expect(server.me).not.toHaveBeenCalled();
  entries['vinto.session'] = 'bens';
  await session.refresh();
  expect(state()).toEqual({ ...NOBODY, user: BEN });
});

test.each([
  ['another member signs in', ANN, true],
  ['somebody signs in, not known yet', undefined, true],
  ['their member signs in again', BEN, false],
])('where %s in another window, chats are hidden only from others', async (_, next, isHidden) => {
  const { session, server, saved, entries, slowRefresh, state } = setUp();
  await session.refresh();
  const late = await slowRefresh();
  await saved.setSession('new');
  if (next) await saved.setMe(next);
  else delete entries['vinto.me'];
  const answer = await slowRefresh();
  expect(state()).toMatchObject({ loading: isHidden, user: BEN });

  server.me.mockClear().mockReturnValue(pending<MeRecord>().promise);
  void late(BEN);
  await vi.waitFor(() => expect(server.me).toHaveBeenCalled());
  expect(state()).toMatchObject({ loading: isHidden, user: BEN });
  await answer(next ?? ANN);
  expect(state()).toEqual({ ...NOBODY, user: next ?? ANN });
});

test('loading ends when an ended session cannot be deleted', async () => {
  const { session, server, storage, state } = setUp();
  server.me.mockRejectedValue(ENDED);
  storage.delete = () => Promise.reject(new Error('Locked.'));
  await session.refresh();
  expect(state()).toEqual({ ...NOBODY, signOutNote: SIGNED_OUT });
});

test('who signs out while the device deletes nothing, and the server is not told, stays signed out', async () => {
  const { session, server, storage, state, entries } = setUp();
  await session.refresh();
  server.signOut.mockRejectedValue(OFFLINE);
  vi.spyOn(storage, 'delete').mockRejectedValueOnce(new Error('The disk is full.'));
  await session.signOut();
  await session.refresh();
  expect(state()).toEqual(NOBODY);
  expect(entries).not.toHaveProperty('vinto.session');
});

test('whoever signs out has left before a slow server answers, which still learns who it was', async () => {
  const { session, server, saved, state } = setUp();
  await session.refresh();
  const [bearer, told] = [vi.fn(), pending<object>()];
  server.signOut.mockImplementation(() => {
    void saved.session().then(bearer);
    return told.promise;
  });
  const signedOut = session.signOut();
  await vi.waitFor(async () => expect(await saved.session()).toBeUndefined());
  expect(bearer).toHaveBeenCalledWith('bens');

  // The next member may have signed in in another window by then.
  await saved.setSession('anns');
  told.resolve({});
  await signedOut;
  expect(state()).toEqual(NOBODY);
  expect(await saved.session()).toBe('anns');
});

test('signing out ends the calls before the server is told, and goes on should that fail', async () => {
  const { session, server, state, onMemberLeaves } = setUp();
  await session.refresh();
  onMemberLeaves.mockRejectedValue(OFFLINE);
  await session.signOut();
  expect(onMemberLeaves).toHaveBeenCalledOnce();
  expect(onMemberLeaves).toHaveBeenCalledBefore(server.signOut);
  expect(state()).toEqual(NOBODY);
});

test.each([
  ['the session has ended', ENDED, 1],
  ['somebody else is signed in', ANN, 1],
  ['the server cannot be reached', OFFLINE, 0],
  ['the name has changed', { ...BEN, name: 'Benjamin' }, 0],
])('a refresh that finds that %s ends the calls as it should', async (_, answer, times) => {
  const { session, slowRefresh, onMemberLeaves } = setUp();
  await session.refresh();
  await (await slowRefresh())(answer);
  expect(onMemberLeaves).toHaveBeenCalledTimes(times);
});

test.each([
  ['has ended', ENDED, 1],
  ['cannot be checked', OFFLINE, 0],
  ['holds', BEN, 0],
])('a start with a session that %s ends the notifications as it should', async (_, answer, times) => {
  const { slowRefresh, onMemberLeaves } = setUp();
  await (await slowRefresh())(answer);
  expect(onMemberLeaves).toHaveBeenCalledTimes(times);
});
