import type { ClientFrame, ServerFrame } from '../../protocol';
import type { Cancel, Timers } from '../Timers';
import type { Socket, Transport } from '../transport/Transport';

interface Listener {
  hello(): ClientFrame;
  onFrame(frame: ServerFrame): void;
  onLost(): void;
}

/** One socket, watched with pings: a dead line gives no sign by itself. Silent once it is closed or lost. */
export class LiveSocket {
  isDisconnected = false;
  private readonly socket: Socket;
  private cancelTimer?: Cancel;
  private isAwaitingAnswer = true;

  constructor(
    transport: Transport,
    private readonly timers: Timers,
    private readonly listener: Listener,
  ) {
    this.socket = transport.openSocket({
      onOpen: () => {
        if (!this.isDisconnected) this.socket.send(listener.hello());
      },
      onFrame: (frame) => this.receive(frame),
      onClose: () => this.lose(),
    });
    this.setTimer(timers.timing.welcomeLimit, () => this.lose());
  }

  ping(): void {
    if (this.isAwaitingAnswer || this.isDisconnected) return;
    this.isAwaitingAnswer = true;
    this.setTimer(this.timers.timing.pongLimit, () => this.lose());
    this.socket.send({ type: 'ping' });
  }

  close(): void {
    if (this.isDisconnected) return;
    this.isDisconnected = true;
    this.cancelTimer?.();
    this.socket.close();
  }

  private receive(frame: ServerFrame): void {
    if (this.isDisconnected) return;
    if (this.isAwaitingAnswer) this.setTimer(this.timers.timing.pingInterval, () => this.ping());
    this.isAwaitingAnswer = false;
    this.listener.onFrame(frame);
  }

  private lose(): void {
    if (this.isDisconnected) return;
    this.close();
    this.listener.onLost();
  }

  private setTimer(ms: number, run: () => void): void {
    this.cancelTimer?.();
    this.cancelTimer = this.timers.after(ms, run);
  }
}
