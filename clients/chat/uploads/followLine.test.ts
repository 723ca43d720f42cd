import { connectFakeClient } from '../testing';
import { followLine } from './followLine';

async function beginUpload() {
  const { client, service } = await connectFakeClient();
  onTestFinished(() => client.disconnectUser());
  const changeNetwork = () => {
    for (const isOnline of [false, true]) client.networkConnection.state.next({ isOnline });
  };
  return { client, service, changeNetwork, ...followLine(client, {}) };
}

test('a silent upload is dead once the device has changed its network since it was heard of', async () => {
  const { changeNetwork, mayBeUnderWay, onProgress } = await beginUpload();
  changeNetwork();
  onProgress(50);
  expect(mayBeUnderWay()).toBe(true);
  changeNetwork();
  expect(mayBeUnderWay()).toBe(false);
});

test.each([
  ['under way', 'that is full', 2000, false, true],
  ['under way', 'that has lost its socket', 20, true, true],
  ['dead', 'that is idle', 20, false, false],
])('a silent upload is %s on a line %s', async (_, __, roundTrip, isCut, expected) => {
  const { client, service, mayBeUnderWay } = await beginUpload();
  client.wsConnection.connection!.roundTrip = roundTrip;
  if (isCut) service.cut();
  await expect.poll(() => client.wsConnection.isHealthy).toBe(!isCut);
  expect(mayBeUnderWay()).toBe(true);
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 30_000);
  onTestFinished(() => clock.mockRestore());
  expect(mayBeUnderWay()).toBe(expected);
});
