import type { Socket } from 'node:net';
import type { FastifyReply, FastifyRequest } from 'fastify';

const MAX_WAITING = 32;

/**
 * Begins a connection's next request when the last one is answered. Browsers, phones and proxies wait for that anyway.
 * Whoever doesn't may send thousands, and only the first answer of several would hear of the connection's end: the others
 * would keep their files open for ever.
 */
export function answerInOrder() {
  /** Present while something is being answered. */
  const lines = new WeakMap<Socket, (() => void)[]>();

  return ({ raw }: FastifyRequest, reply: FastifyReply, answer: () => void) => {
    const { socket } = raw;
    const line = lines.get(socket);
    function begin() {
      reply.raw.once('close', () => {
        const next = lines.get(socket)?.shift();
        if (!next) lines.delete(socket);
        else if (!socket.destroyed) next();
      });
      answer();
    }
    if (!line) {
      lines.set(socket, []);
      begin();
    } else if (line.length < MAX_WAITING && !socket.destroyed) {
      line.push(begin);
    } else {
      raw.destroy();
    }
  };
}
