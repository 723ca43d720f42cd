import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** One person's way to the server. It can be cut, open sockets included, which a browser's offline mode leaves up. */
export class Line {
  private readonly sockets = new Set<Socket>();
  private readonly listener = createServer((near) => this.carry(near));
  private isCut = false;
  private isStalled = false;

  private constructor(private readonly serverPort: number) {}

  static async to(serverPort: number) {
    const line = new Line(serverPort);
    await once(line.listener.listen(0, '127.0.0.1'), 'listening');
    return line;
  }

  get port() {
    return (this.listener.address() as AddressInfo).port;
  }

  cut() {
    this.isCut = true;
    for (const socket of this.sockets) socket.destroy();
  }

  /** Nothing comes through, and nobody is told, until it is mended. */
  stall() {
    this.isStalled = true;
    for (const socket of this.sockets) socket.pause();
  }

  mend() {
    this.isCut = false;
    this.isStalled = false;
    for (const socket of this.sockets) socket.resume();
  }

  close() {
    this.cut();
    this.listener.close();
  }

  private carry(near: Socket) {
    if (this.isCut) return void near.destroy();
    const far = connect(this.serverPort, '127.0.0.1');
    this.forward(near, far);
    this.forward(far, near);
  }

  private forward(from: Socket, to: Socket) {
    this.sockets.add(from);
    from.setNoDelay().pipe(to);
    if (this.isStalled) from.pause();
    from.on('error', () => to.destroy());
    from.on('close', () => this.sockets.delete(from));
  }
}
