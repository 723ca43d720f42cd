import { WebSocket } from 'ws';
import { DravelChat } from './DravelChat';
import { withRealFamily } from './testing/realFamily';

const family = withRealFamily();

test('requests say which kit and device speak', async () => {
  const { server } = family();
  const anna = await server.admit('Anna');
  const client = new DravelChat(await server.serviceKey(), { client: { baseURL: server.url, WebSocket } });
  onTestFinished(() => client.disconnectUser());
  await client.connectUser(anna, () => server.refresh(anna));
  const request = vi.spyOn(client.http, 'request');
  client.sdkIdentifier = { name: 'phone', version: '10.4.0' };
  client.deviceIdentifier = { os: 'android 34' };
  await client.getAppSettings();
  expect(request.mock.lastCall?.[0].headers).toMatchObject({
    'x-dravel-client': 'phone/10.4.0 (android 34)',
  });
});

test('a direct chat knows who has left it, until they are back', async () => {
  const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
  const members = [anna, ben].map(({ id }) => ({ user_id: id }));
  const [annas, bens] = [anna, ben].map(({ client }) => client.channel('messaging', undefined, { members }));
  await annas!.watch();
  await bens!.watch();
  await bens!.removeMembers({ members: [ben.id] });
  await expect.poll(() => annas!.data?.departed?.name).toBe('Ben');
  await ben.client.channel('messaging', undefined, { members }).watch();
  await expect.poll(() => annas!.data?.departed).toBeUndefined();
});
