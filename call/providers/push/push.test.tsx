import { onTestFinished } from 'vitest';
import { appState, pushService } from '../../../platform';
import { render, startFakeCall } from '../../testing';
import { CallKitConfig } from '../CallKitConfig';
import { registerOptionalLibraries } from '../optionalLibraries';

const PUSH = { android: { pushProviderName: 'ours', enableOngoingCalls: true } };

async function setUp(push: object, firstToken: () => Promise<string>) {
  const fake = await startFakeCall();
  vi.spyOn(CallKitConfig, 'getConfig').mockReturnValue({ ...CallKitConfig.getConfig(), ...push });
  const getToken = vi.spyOn(pushService, 'getToken').mockImplementation(firstToken);
  const stopFollowing = vi.fn();
  const follow = vi.spyOn(pushService, 'onTokenChange').mockReturnValue(stopFollowing);
  const addDevice = vi.spyOn(fake.client, 'addDevice');
  const registered = () =>
    addDevice.mock.calls.map(([{ id, push_provider_name }]) => `${push_provider_name} ${id}`);
  const change = (token: string) => follow.mock.lastCall![0](token);
  return { ...render(null, fake), change, getToken, registered, stopFollowing };
}

test.each([
  ['has a token', async () => 'first', ['ours first', 'ours next']],
  ['gets its first token later', () => Promise.reject(new Error('No network')), ['ours next']],
])('a phone that %s is registered under the configured name until the root goes', async (_, first, all) => {
  const { change, registered, stopFollowing, unmount } = await setUp({ push: PUSH }, first);
  await new Promise(requestAnimationFrame);
  change('next');
  expect(registered()).toEqual(all);
  unmount();
  expect(stopFollowing).toHaveBeenCalledOnce();
});

test('a token that could not be had at the start is asked for whenever the app comes to the front, until it is', async () => {
  const follow = vi.spyOn(appState, 'onActive');
  const { getToken, registered } = await setUp({ push: PUSH }, () => Promise.reject(new Error('No network')));
  const comeToFront = async () => {
    for (const [listener] of follow.mock.calls) listener();
    await new Promise(requestAnimationFrame);
  };
  await comeToFront();
  getToken.mockResolvedValue('late');
  await comeToFront();
  await comeToFront();
  expect(registered()).toEqual(['ours late']);
  expect(getToken).toHaveBeenCalledTimes(3);
});

test.each([
  ['with', { push: PUSH }, [[{ enableOngoingCalls: true }]]],
  ['without', {}, []],
])(
  '%s a push configuration, the calling library and the push service are treated so',
  async (_, push, calls) => {
    const task = async () => {};
    const flags = { isSetup: false, isOngoingCallsEnabled: false };
    const rellix = { ...flags, setup: vi.fn(), acquireBackgroundTask: task, releaseBackgroundTask: task };
    onTestFinished(registerOptionalLibraries({ rellix }));
    const { getToken } = await setUp(push, async () => 'first');
    expect(rellix.setup.mock.calls).toEqual(calls);
    expect(getToken).toHaveBeenCalledTimes(calls.length);
  },
);
