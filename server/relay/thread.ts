// The relay has a thread of its own: the database cannot stall a picture, nor a busy call the chats.
import { parentPort, receiveMessageOnPort, workerData } from 'node:worker_threads';
import { listen } from './listen';
import { type Pass, Switchboard } from './Switchboard';

export interface ThreadSettings {
  port: number;
  host: string;
  madeUpIp: string;
}

export type Order = { admit: Pass } | { revoke: string };

const { port, host, madeUpIp } = workerData as ThreadSettings;
const board = new Switchboard(madeUpIp, takeWaitingOrders);

function obey(order: Order) {
  if ('admit' in order) board.admit(order.admit);
  else board.revoke(order.revoke);
}

/** A busy thread reads many packets before it turns to its messages, and would refuse a pass that was just given out. */
function takeWaitingOrders() {
  const waiting = parentPort && receiveMessageOnPort(parentPort);
  if (!waiting) return;
  obey(waiting.message);
  takeWaitingOrders();
}

parentPort?.on('message', obey);

// A failure ends the thread, and so reaches the one that started it.
void listen(board, port, host).then((taken) => parentPort?.postMessage(taken));
