import { page, userEvent } from 'vitest/browser';
import { DravelChat } from '../clients/chat';
import type { MeRecord } from '../clients/protocol';
import { outgoing } from '../platform';
import { mount } from '../testing/mount';
import { pending } from '../testing/pending';
import App from './App';
import { saved, server } from './circle/circle';
import { ServerError } from './circle/ServerError';
import { alertButton, button, setInFront } from './testing/browser';
import { ANN, BEN, CLEO } from './testing/records';

const home = page.getByTestId('home-page');

async function start(user: MeRecord | Promise<MeRecord>) {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  await saved.setSession('a session');
  vi.spyOn(server, 'config').mockResolvedValue({ dravelKey: 'key' });
  vi.spyOn(server, 'hidden').mockResolvedValue([]);
  return {
    me: vi.spyOn(server, 'me').mockImplementation(async () => user),
    people: vi.spyOn(server, 'people').mockResolvedValue([ANN, BEN, CLEO]),
    connect: vi.spyOn(DravelChat.prototype, 'connectUser').mockResolvedValue(undefined),
    disconnect: vi.spyOn(DravelChat.prototype, 'disconnectUser').mockResolvedValue(),
    ...mount(<App />),
  };
}

afterEach(() => saved.clear());

test('someone who waits is let in by the timer, which rests in the background', async () => {
  const { me } = await start(CLEO);
  await expect.element(page.getByText('Waiting to be admitted')).toBeVisible();
  setInFront(false);
  me.mockClear().mockResolvedValue({ ...CLEO, status: 'member' });
  vi.advanceTimersByTime(15_000);
  await saved.session();
  expect(me).not.toHaveBeenCalled();

  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
  vi.advanceTimersByTime(15_000);
  await expect.element(home).toBeVisible();
});

test("after an ended session the next person does not land on the former one's screen", async () => {
  const { me, disconnect } = await start(ANN);
  await button('People').click();
  await expect.element(page.getByText('In Vinto')).toBeVisible();
  me.mockRejectedValue(new ServerError(401, 'Ended.'));
  setInFront(true);
  await expect.element(page.getByText('You were signed out. Sign in with your setup key.')).toBeVisible();
  expect(disconnect).toHaveBeenCalled();

  me.mockResolvedValue({ ...BEN, admin: true });
  await saved.setSession('another');
  setInFront(true);
  await expect.element(home).toBeVisible();
});

test('the admin sees how many wait, counted anew at every change of screen', async () => {
  const { people } = await start(ANN);
  await expect.element(button('People')).toHaveTextContent('People 1');
  expect(button('People')).toHaveAccessibleDescription('People 1');
  await button('People').click();
  await expect.element(page.getByText('In Vinto')).toBeVisible();
  people.mockResolvedValue([ANN]);
  await userEvent.keyboard('{Escape}');
  await expect.element(button('People')).toHaveTextContent(/^People$/);
});

test('a new name keeps the client with all that is unsent, and nothing is asked about people for a member', async () => {
  const { me, people, connect, disconnect } = await start(BEN);
  await expect.element(home).toBeVisible();
  me.mockResolvedValue({ ...BEN, name: 'Benny' });
  setInFront(true);
  await button('Settings').click();
  await expect.element(page.getByText('Benny')).toBeVisible();
  expect(connect).toHaveBeenCalledOnce();
  expect(disconnect).not.toHaveBeenCalled();
  expect(people).not.toHaveBeenCalled();
});

test("a window whose session has become another person's gets no token, and starts over", async () => {
  const { me, connect, disconnect } = await start(BEN);
  await expect.element(home).toBeVisible();
  me.mockResolvedValue({ ...ANN, chatToken: 'anns' });
  const provider = connect.mock.calls[0]?.[1] as () => Promise<string>;
  await expect(provider()).rejects.toMatchObject({ status: 401 });
  await expect.poll(() => connect.mock.calls.map(([user]) => user.id)).toEqual([BEN.id, ANN.id]);
  expect(disconnect.mock.contexts).toEqual([connect.mock.contexts[0]]);
});

test('a start asks two questions side by side and once, and connects with the token that came along', async () => {
  const answer = pending<MeRecord>();
  const { me, connect } = await start(answer.promise);
  await expect.poll(() => server.config).toHaveBeenCalled();
  answer.resolve({ ...BEN, chatToken: 'first' });
  await expect.poll(() => connect).toHaveBeenCalled();
  const provider = connect.mock.calls[0]?.[1] as () => Promise<string>;
  expect(await provider()).toBe('first');
  expect(me).toHaveBeenCalledOnce();
  expect(server.config).toHaveBeenCalledOnce();

  me.mockResolvedValue({ ...BEN, chatToken: 'second' });
  expect(await provider()).toBe('second');
});

test('whoever has asked to join is not shown the form again when the next answer is lost', async () => {
  const { me } = await start(CLEO);
  me.mockRejectedValue(new ServerError(0, 'No connection.'));
  await expect.element(page.getByText('No connection.')).toBeVisible();
  expect(button('Ask to join').query()).toBeNull();
  me.mockResolvedValue(CLEO);
  await button('Try again').click();
  await expect.element(page.getByText('Waiting to be admitted')).toBeVisible();
});

test('a start without a server says that there is no connection', async () => {
  await saved.setMe(BEN);
  const { me, connect } = await start(BEN);
  me.mockRejectedValue(new ServerError(0, 'No connection.'));
  connect.mockImplementation(async (_user, provider) => {
    await (provider as () => Promise<string>)().catch(() => pending<never>().promise);
  });
  await expect.element(page.getByText('No connection')).toBeVisible();
  await expect.element(button('Settings')).toBeVisible();
});

test('a member whose chat client is refused sees why, and can sign out, knowing what that loses', async () => {
  vi.spyOn(server, 'signOut').mockResolvedValue({});
  await outgoing.claim(BEN.id, []);
  await outgoing.put('Still on its way', []);
  const { connect } = await start(BEN);
  connect.mockRejectedValue(new Error('You have not been let in.'));
  await expect.element(page.getByText('You have not been let in.')).toBeVisible();
  await button('Settings').click();
  await button('Sign out').click();
  await expect.element(page.getByText('You will need a code from the admin to get back in.')).toBeVisible();
  await expect.element(page.getByText('has not been sent yet')).toBeVisible();
  await alertButton('Sign out').click();
  await expect.element(button('Ask to join')).toBeVisible();
  expect(server.signOut).toHaveBeenCalledOnce();
  expect(await outgoing.isEmpty()).toBe(true);
});

test('a sign-out tells of what another window has not sent yet', async () => {
  await outgoing.claim(BEN.id, []);
  await outgoing.put('From the other window', []);
  await start(BEN);
  await button('Settings').click();
  await button('Sign out').click();
  await expect.element(page.getByText('has not been sent yet')).toBeVisible();
  await outgoing.clear();
});

test('several presses on signing out, while the device looks for what is unsent, ask once', async () => {
  const looked = pending<boolean>();
  vi.spyOn(outgoing, 'isEmpty').mockReturnValue(looked.promise);
  await start(BEN);
  await button('Settings').click();
  await button('Sign out').dblClick();
  await userEvent.keyboard('{Enter}');
  looked.resolve(true);
  await alertButton('Cancel').click();
  await button('Sign out').click();
  await alertButton('Cancel').click();
});

test('signing out shows at once that it is under way, also while the server is slow to hear of it', async () => {
  const told = pending<Record<string, unknown>>();
  vi.spyOn(server, 'signOut').mockReturnValue(told.promise);
  await start(BEN);
  await button('Settings').click();
  await button('Sign out').click();
  await alertButton('Sign out').click();
  await expect.element(page.getByLabelText('Loading')).toBeVisible();
  expect(button('Sign out').query()).toBeNull();
  told.resolve({});
  await expect.element(button('Ask to join')).toBeVisible();
});

test('while connecting takes long, the admin can reach the people', async () => {
  const { connect } = await start(ANN);
  connect.mockReturnValue(pending<never>().promise);
  await button('People').click();
  await expect.element(page.getByText('Waiting to be let in')).toBeVisible();
});
