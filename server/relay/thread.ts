// The relay has a thread of its own: the database cannot stall a picture, nor a busy call the chats.
import { parentPort, workerData } from 'node:worker_threads';
import { listen } from './listen';
import { type Pass, Switchboard } from './Switchboard';

export interface ThreadSettings {
  port: number;
  host: string;
  madeUpIp: string;
}

export type Order = { admit: Pass } | { revoke: string };

const { port, host, madeUpIp } = workerData as ThreadSettings;
const board = new Switchboard(madeUpIp);

parentPort?.on('message', (order: Order) =>
  'admit' in order ? board.admit(order.admit) : board.revoke(order.revoke),
);

// A failure ends the thread, and so reaches the one that started it.
void listen(board, port, host).then((taken) => parentPort?.postMessage(taken));
