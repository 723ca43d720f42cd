import { connect, type Socket } from 'node:net';
import { OPERATIONS_PATH } from '../../clients/protocol';
import { startFamily } from '../testing/family';
import { Shares } from './Shares';

test('whoever leaves their answers unread gets no more of them, and the others do', async () => {
  const { server, ann, ben, cid, say } = await startFamily();
  for (let count = 0; count < 12; count++)
    await say(ann, { attachments: Array(9).fill({ text: 'x'.repeat(5000) }) });
  const lines: Socket[] = [];
  const body = JSON.stringify({ cid, limit: 300 });
  const request =
    `POST ${OPERATIONS_PATH}/queryMessages HTTP/1.1\r\nHost: vinto\r\nContent-Type: application/json\r\n` +
    `Authorization: Bearer ${ben.chatToken}\r\nContent-Length: ${body.length}\r\n\r\n${body}`;
  const ask = () => server.call(ben, 'queryMessages', { cid, limit: 1 });
  async function leaveUnread() {
    lines.push(connect(server.port, '127.0.0.1').on('error', () => {}));
    // The system takes the first of a connection's answers.
    lines.at(-1)!.pause().write(request.repeat(20));
    return ask().then(
      () => 'answered',
      (error) => error.message,
    );
  }
  await expect.poll(leaveUnread).toContain('Too much was asked for at once');
  await server.call(ann, 'queryMessages', { cid, limit: 1 });
  for (const line of lines) line.destroy();
  await expect.poll(() => ask().catch(() => undefined)).toBeDefined();
});

test('whoever is removed while their request waits for its turn gets no answer', async () => {
  const { server, ben, cid } = await startFamily();
  const waiting = vi.spyOn(Shares.prototype, 'takeTurn').mockImplementationOnce(() => server.remove(ben));
  onTestFinished(() => waiting.mockRestore());
  await expect(server.call(ben, 'queryMessages', { cid, limit: 1 })).rejects.toMatchObject({ status: 401 });
});
