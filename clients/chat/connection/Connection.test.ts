/*
 * Puts whole phones, each a client with a person and a network line, on a running server and
 * checks when their connection comes up, is lost, is refused or is renewed. A test disturbs the
 * line by taking it down, cutting the socket or holding back its frames, or moves the shared clock
 * by hours so that tokens run out. It then waits with `eventually`, because the client reconnects
 * by itself and no promise marks that moment. Where a call is left without `await`, the
 * disturbance has to happen while that call is still under way.
 */
import WebSocket from 'ws';
import { TestClock } from '../../../server/testing';
import { DravelChat } from '../DravelChat';
import { createGroup, eventually, type Phone, say, textsOf, withRealFamily } from '../testing/realFamily';

const clock = new TestClock();
const family = withRealFamily({ clock });

/** What stands in the console of an app's developer. */
function listenToWarnings() {
  // Records what is warned from here on and keeps it off the real console, so it has to be called
  // before the step that should warn.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  return () => warn.mock.calls.flat().join('\n');
}

test('the user is set before the connection is reported healthy, and gone with its last report', async () => {
  const { client, person } = family().phoneOf(await family().server.admit('Anna'));
  const seen: unknown[] = [];
  // Notes the user id at the moment of each report, which a look afterwards could not show. The
  // first entry has to be the healthy one, so subscribing must not itself report the current
  // state.
  client.wsConnection.state.subscribe(({ isHealthy }) => seen.push([isHealthy, client.userId]));
  await client.connectUser(person, person.chatToken);
  expect(client.user).toMatchObject({ id: person.id, name: 'Anna' });
  await client.disconnectUser();
  expect(seen[0]).toEqual([true, person.id]);
  expect(seen.at(-1)).toEqual([false, undefined]);
  await expect(client.openConnection()).rejects.toThrow('not connected');
  await expect(client.getAppSettings()).rejects.toThrow('not connected');
});

test('connecting waits for a network, and fails on a refusal or with the sentence of the provider', async () => {
  const { client, person, line } = family().phoneOf(await family().server.admit('Anna'));
  await expect(client.connectUser(person, 'no token')).rejects.toThrow(/\w+\./);
  // A plain error without a status counts as a refusal: it is passed on word for word and not
  // tried again.
  const refuse = () => Promise.reject(new Error('You have not been let in.'));
  await expect(client.connectUser(person, refuse)).rejects.toThrow('You have not been let in.');
  expect(client.userId).toBeUndefined();

  const provider = vi.fn(async () => person.chatToken);
  // Status 0 stands for a missing network, so the provider is asked again instead of the
  // connecting being given up.
  provider.mockRejectedValueOnce(Object.assign(new Error('No connection.'), { status: 0 }));
  line.goDown();
  const connecting = client.connectUser(person, provider);
  await eventually(() => line.socketsOpened).toBeGreaterThan(3);
  // The line has to return before the `await`, because `connecting` does not settle while it is
  // down.
  line.isDown = false;
  await connecting;
  expect(client.userId).toBe(person.id);
});

test('a provider that fails without turning the user away is asked again, and the console says why', async () => {
  const { client, person } = family().phoneOf(await family().server.admit('Anna'));
  const warnings = listenToWarnings();
  const provider = vi.fn(async () => person.chatToken);
  // A browser's `fetch` fails with the first of these, and Android's with the second.
  provider.mockRejectedValueOnce(new TypeError('fetch failed'));
  // Its `name` is still the inherited "Error". Its class and its message are what set it apart
  // from the plain error that counts as a refusal in the test above.
  provider.mockRejectedValueOnce(new (class FetchError extends Error {})('fetch failed'));
  provider.mockRejectedValueOnce(Object.assign(new Error('Bad gateway'), { status: 502 }));
  await client.connectUser(person, provider);
  expect(client.wsConnection.isHealthy).toBe(true);
  // Two attempts failed with this message, but it may stand in the console once; the other reason
  // that follows is reported too.
  expect(warnings().match(/fetch failed/g)).toHaveLength(1);
  expect(warnings()).toContain('Bad gateway');
  expect(warnings()).not.toContain(person.chatToken);
});

test('a provider whose request is lost without an end is asked again', async () => {
  const { client, person } = family().phoneOf(await family().server.admit('Anna'), {
    client: { timing: { welcomeLimit: 1000 } },
  });
  const provider = vi.fn(async () => person.chatToken);
  // This promise never settles, so nothing but the time limit of 1000 can lead to the second call,
  // which returns the token.
  provider.mockReturnValueOnce(new Promise(() => {}));
  await client.connectUser(person, provider);
  expect(client.wsConnection.isHealthy).toBe(true);
});

test('whoever is turned away learns why, and so does the console, but never the token', async () => {
  const person = await family().server.admit('Anna');
  const warnings = listenToWarnings();
  // The key belongs to the constructor, so each attempt needs a client of its own.
  const connect = (key: string, token: string) =>
    new DravelChat(key, { client: { baseURL: family().server.url, WebSocket } }).connectUser(person, token);
  const key = await family().server.serviceKey();
  await expect(connect('another key', person.chatToken)).rejects.toThrow('another circle');
  await expect(connect(key, 'bad-token')).rejects.toThrow('signed out');
  await expect(connect(key, '')).rejects.toThrow('no token');
  for (const reason of ['another circle', 'signed out', 'no token']) expect(warnings()).toContain(reason);
  expect(warnings()).not.toContain('bad-token');
  expect(warnings()).not.toContain(person.chatToken);
});

test('a socket that is never welcomed is given up for a new one', async () => {
  const timing = { welcomeLimit: 1000 };
  const { client, person, line } = family().phoneOf(await family().server.admit('Anna'), {
    client: { timing },
  });
  // Held before connecting, so that the welcome of the first socket cannot slip through.
  line.holdFrames();
  const connecting = client.connectUser(person, person.chatToken);
  await eventually(() => line.socketsOpened).toBeGreaterThan(1);
  line.releaseFrames();
  await connecting;
  expect(client.wsConnection.isHealthy).toBe(true);
});

test('disconnecting ends a connection that is still being tried', async () => {
  const { client, person, line } = family().phoneOf(await family().server.admit('Anna'));
  const connecting = client.connectUser(person, async () => person.chatToken);
  // Comes while the token is still being awaited, which is why no socket at all may have been
  // opened.
  await client.disconnectUser();
  await expect(connecting).rejects.toThrow('not connected');
  expect(line.socketsOpened).toBe(0);
});

test('a token that ran out is renewed, for a request and for a reconnection', async () => {
  const { client, line } = await family().connect('Anna');
  await clock.advance(2 * 3_600_000);
  await client.getAppSettings();
  // The request above fetched a fresh token, so two more hours have to pass before the
  // reconnection meets one that has run out.
  await clock.advance(2 * 3_600_000);
  line.cutSocket();
  await eventually(() => client.wsConnection.isHealthy).toBe(true);
});

test.each<[string, (phone: Phone) => Promise<unknown>]>([
  [
    'the app is left',
    async ({ client, line }) => {
      line.holdFrames();
      // The first socket came with connecting, the second was turned away with the old token, and
      // the third carries the renewed one. Its frames are held, so that token grows old before it
      // is accepted.
      await eventually(() => line.socketsOpened).toBe(3);
      await client.closeConnection();
      await clock.advance(2 * 3_600_000);
      line.releaseFrames();
      void client.openConnection();
    },
  ],
  [
    'the line is lost',
    async ({ line }) => {
      line.holdFrames();
      await eventually(() => line.socketsOpened).toBe(3);
      line.goDown();
      await clock.advance(2 * 3_600_000);
      line.releaseFrames();
      line.isDown = false;
    },
  ],
  ['the device sleeps', () => clock.advance(2 * 3_600_000)],
])('a renewed token that ran out unused is renewed as well: %s as it comes', async (_what, interrupt) => {
  const phone = await family().connect('Anna');
  const { server } = family();
  // Bound before the spy is set: a call to `server.refresh` inside the replacement would reach the
  // spy and not the real method.
  const refresh = server.refresh.bind(server);
  const interrupted = new Promise((resolve) => {
    vi.spyOn(server, 'refresh').mockImplementationOnce(async (person) => {
      const token = await refresh(person);
      // Starts the interruption without awaiting it here. Two of the cases wait for a third
      // socket, which cannot open until this token is returned, so an `await` would block both.
      // `interrupted` takes over the promise and settles when the interruption is done.
      resolve(interrupt(phone));
      return token;
    });
  });
  await clock.advance(2 * 3_600_000);
  phone.line.cutSocket();
  await interrupted;
  await eventually(() => phone.client.wsConnection.isHealthy).toBe(true);
});

test('a message waits for however long its token cannot be fetched', async () => {
  const { anna, annas, bens } = await family().pair();
  const provider = vi.spyOn(family().server, 'refresh');
  await clock.advance(2 * 3_600_000);
  provider.mockRejectedValue(new TypeError('Failed to fetch'));
  const sending = say(annas, 'Hello');
  // More than twenty calls show that the failures are not counted towards giving up.
  await eventually(() => provider.mock.calls.length).toBeGreaterThan(20);
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'sending' }]);
  // The open socket was accepted before the token ran out; it is the request that needs a new one.
  expect(anna.client.wsConnection.isHealthy).toBe(true);
  provider.mockRestore();
  await sending;
  await eventually(() => textsOf(bens)).toEqual(['Hello']);
});

test('a plain token that has run out ends the connection, and what waits goes with the next one', async () => {
  const { anna, annas, bens } = await family().pair();
  // Fetched now and handed out again two hours later, so asking the provider brings back the same
  // expired token.
  const expired = await family().server.refresh(anna.person);
  const provider = vi.spyOn(family().server, 'refresh').mockResolvedValue(expired);
  await clock.advance(2 * 3_600_000);
  listenToWarnings();
  const sending = say(annas, 'Hello');
  await eventually(() => anna.client.wsConnection.state.getLatestValue().refusal).toBeInstanceOf(Error);
  // The refusal ends the connection but does not fail the message, whose promise is still pending
  // and settles after the next connection.
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'sending' }]);
  provider.mockRestore();
  await anna.client.openConnection();
  await sending;
  await eventually(() => textsOf(bens)).toEqual(['Hello']);
});

test('a removed person is not connected again', async () => {
  const { client, person } = await family().connect('Anna');
  await family().server.remove(person);
  await eventually(() => client.wsConnection.state.getLatestValue().refusal).toBeInstanceOf(Error);
  expect(client.wsConnection.isHealthy).toBe(false);
  await expect(client.getAppSettings()).rejects.toThrow();
});

test('a silent socket is given up for a new one', async () => {
  const { client, line } = await family().connect('Anna', {
    client: { timing: { pingInterval: 20, pongLimit: 200 } },
  });
  // The socket stays open and merely falls silent, so the loss can be noticed by the missing
  // answer to a ping and not by a close.
  line.holdFrames();
  await eventually(() => client.wsConnection.isHealthy).toBe(false);
  line.releaseFrames();
  await eventually(() => client.wsConnection.isHealthy).toBe(true);
});

test('the return of the network ends the pause, with a reporter that was set after connecting', async () => {
  // A pause of 1e6 milliseconds is over 16 minutes, so a quick reconnection can come from the
  // network report and not from the retry timer.
  const { client, line } = await family().connect('Anna', {
    client: { timing: { firstRetry: 1e6, longestRetry: 1e6 } },
  });
  let report = (_online: boolean) => {};
  const stop = vi.fn();
  const statusReporter = (given: typeof report) => {
    report = given;
    return stop;
  };
  client.config.setConfig('client', { networkConnection: { statusReporter } });
  line.cutSocket();
  report(false);
  expect(client.networkConnection.state.getLatestValue()).toEqual({ isOnline: false });
  report(true);
  await eventually(() => client.wsConnection.isHealthy).toBe(true);
  await client.disconnectUser();
  expect(stop).toHaveBeenCalledOnce();
});

test('coming back asks for nothing, and reports the recovery once what was missed is there', async () => {
  const { anna, annas, bens } = await family().pair();
  await anna.client.closeConnection();
  // Opened and closed again without waiting: the later close has to win, or the messages below
  // would arrive live and not as something missed.
  void anna.client.openConnection();
  await anna.client.closeConnection();
  await say(bens, 'one');
  await say(bens, 'two');
  expect(anna.client.wsConnection.connection?.isDisconnected).toBe(true);

  const published = vi.fn();
  annas.messagePaginator.state.subscribe(published);
  anna.line.requests.length = 0;
  // The texts are read inside the handler, because they have to be there when the event is sent
  // and not just soon after.
  const recovered = new Promise((resolve) =>
    anna.client.on('connection.recovered', () => resolve(textsOf(annas))),
  );
  await anna.client.openConnection();
  expect(await recovered).toEqual(['one', 'two']);
  expect(annas.countUnread()).toBe(2);
  // Two messages were missed, but views may be told once, with both of them in place.
  expect(published).toHaveBeenCalledOnce();
  expect(anna.line.requests.filter((name) => name !== 'markDelivered')).toEqual([]);
});

test('after a gap that the service cannot fill, everything held is loaded anew', async () => {
  const { anna, ben, annas, bens } = await family().pair();
  const left = await createGroup(anna, [ben]);
  const gone = await say(annas, 'gone');
  const kept = await say(annas, 'kept');
  await anna.client.closeConnection();
  const { server } = family();
  // Done as Anna but not through her client, which is closed and so still holds the message and
  // the group.
  await server.call(anna.person, 'deleteMessage', { message_id: gone.id, mode: 'hard' });
  await server.call(anna.person, 'deleteChannel', { cid: left.cid! });
  await say(bens, 'new');
  // A cursor from an unknown epoch leaves the service nothing to continue from. "gone" can then
  // disappear only through a fresh load.
  anna.client.sync.cursor = { epoch: 'another database', seq: 1e9 };
  await anna.client.openConnection();
  await eventually(() => textsOf(annas)).toEqual(['kept', 'new']);
  await eventually(() => left.pendingDisposal).toBe(true);
  // `toBe` compares identity: a message that did not change keeps its object through the reload.
  expect(annas.messagePaginator.getItem(kept.id)).toBe(kept);
});

test('the next user of a client finds nothing of the one before', async () => {
  const { anna, annas } = await family().pair();
  const secret = await say(annas, 'secret');
  await anna.client.disconnectUser();
  const carla = await family().server.admit('Carla');
  await anna.client.connectUser(carla, carla.chatToken);
  expect(anna.client.messageStore.get(secret.id)).toBeUndefined();
  // Carla was never added to this channel, so it must not open for her, although the same client
  // had it open before.
  await expect(anna.client.channel('messaging', annas.id).watch()).rejects.toThrow();
});
