import { connect } from 'node:net';
import { startFamily } from '../testing/family';
import { createHttp } from './http';
import { Shares } from './Shares';

test('whoever leaves their answers unread gets no more of them, and the others do', async () => {
  const shares = new Shares();
  const app = await createHttp();
  onTestFinished(() => app.close());
  // More than the system takes off the server's hands.
  app.get('/', async (_, reply) => shares.answer(reply, 'ben', 'x'.repeat(9_000_000)));
  const { port } = new URL(await app.listen({ port: 0, host: '127.0.0.1' }));
  const lines = [1, 2].map(() => connect(Number(port), '127.0.0.1').pause());
  for (const line of lines) line.write('GET / HTTP/1.1\r\nHost: vinto\r\n\r\n');
  const outcome = () =>
    shares.takeTurn('ben').then(
      () => 'answered',
      (error) => error.message,
    );
  await expect.poll(outcome).toContain('Too much was asked for at once');
  await shares.takeTurn('ann');
  for (const line of lines) line.destroy();
  await expect.poll(outcome).toBe('answered');
});

test('whoever hangs up and asks anew, again and again, has only so much done for them', async () => {
  const shares = new Shares();
  const turns = Array.from({ length: 300 }, () => shares.takeTurn('ben'));
  await shares.takeTurn('ann');
  const outcomes = await Promise.allSettled(turns);
  expect(outcomes.filter(({ status }) => status === 'fulfilled')).toHaveLength(201);
});

test('whoever is removed while their request waits for its turn gets no answer', async () => {
  const { server, ben, cid } = await startFamily();
  const waiting = vi.spyOn(Shares.prototype, 'takeTurn').mockImplementationOnce(() => server.remove(ben));
  onTestFinished(() => waiting.mockRestore());
  await expect(server.call(ben, 'queryMessages', { cid, limit: 1 })).rejects.toMatchObject({ status: 401 });
});
