import { connectFakeClient, makePickedFile } from '../testing';
import { followLine } from './followLine';

async function beginUpload() {
  const { client, service } = await connectFakeClient();
  onTestFinished(() => client.disconnectUser());
  const changeNetwork = () => {
    for (const isOnline of [false, true]) client.networkConnection.state.next({ isOnline });
  };
  const uri = `blob:${crypto.randomUUID()}`;
  // A video's still is described anew for each attempt.
  const tryAgain = () => followLine(client, makePickedFile({ uri }), {});
  return { client, service, changeNetwork, tryAgain, ...tryAgain() };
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

test('what was given up on an idle line is given longer the next time: some weak ones let pings overtake', async () => {
  const { client, mayBeUnderWay, tryAgain } = await beginUpload();
  client.wsConnection.connection!.roundTrip = 20;
  const clock = vi.spyOn(Date, 'now');
  onTestFinished(() => clock.mockRestore());
  const lastsFor = (attempt: typeof mayBeUnderWay) => {
    clock.mockReturnValue(0);
    return [0, 30, 100, 120].filter((seconds) => {
      clock.mockReturnValue(1000 * seconds);
      return attempt();
    });
  };
  expect([lastsFor(mayBeUnderWay), lastsFor(tryAgain().mayBeUnderWay)]).toEqual([[0], [0, 30, 100]]);
});
