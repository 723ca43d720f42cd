export interface SocketHandlers<Incoming> {
  onOpen(): void;
  onFrame(frame: Incoming): void;
  /** Also when the socket never opened. */
  onClose(): void;
}

export interface Socket<Outgoing> {
  send(frame: Outgoing): void;
  close(): void;
}

/** Calls no handler before it has returned. */
export type OpenSocket<Outgoing, Incoming> = (handlers: SocketHandlers<Incoming>) => Socket<Outgoing>;

interface WebSocketLike {
  addEventListener(type: 'message', listener: (event: { data: unknown }) => void): void;
  addEventListener(type: 'open' | 'close' | 'error', listener: () => void): void;
  send(data: string): void;
  close(): void;
}
export type WebSocketClass = new (url: string) => WebSocketLike;

function parseFrame<Frame>(data: unknown): Frame | undefined {
  try {
    return JSON.parse(String(data));
  } catch {
    return undefined;
  }
}

/** A socket of JSON frames to an address that begins with "http". */
export function openWebSocket<Outgoing, Incoming>(
  address: string,
  { onOpen, onFrame, onClose }: SocketHandlers<Incoming>,
  SocketClass: WebSocketClass = WebSocket,
): Socket<Outgoing> {
  const socket = new SocketClass(address.replace(/^http/, 'ws'));
  socket.addEventListener('open', onOpen);
  socket.addEventListener('message', ({ data }) => {
    const frame = parseFrame<Incoming>(data);
    // Going on after an unreadable frame would skip its events for good.
    if (frame) onFrame(frame);
    else onClose();
  });
  socket.addEventListener('error', onClose);
  socket.addEventListener('close', onClose);
  return { send: (frame) => socket.send(JSON.stringify(frame)), close: () => socket.close() };
}
