import {
  type AnswerOf,
  OPERATIONS_PATH,
  type OperationName,
  type RequestOf,
  type ServerFrame,
  SOCKET_PATH,
  UPLOAD_PATH,
  type UploadedFile,
} from '../../protocol';
import { fileForm } from '../http/fileForm';
import type { HttpInstance } from '../http/HttpInstance';
import type { Socket, SocketHandlers, Transport, UploadOptions, UploadSource } from './Transport';

interface WebSocketLike {
  addEventListener(type: 'message', listener: (event: { data: unknown }) => void): void;
  addEventListener(type: 'open' | 'close' | 'error', listener: () => void): void;
  send(data: string): void;
  close(): void;
}
export type WebSocketClass = new (url: string) => WebSocketLike;

const OPERATION_TIMEOUT_MS = 15_000;

const bearer = (token: string) => ({ authorization: `Bearer ${token}` });

function parseFrame(data: unknown): ServerFrame | undefined {
  try {
    return JSON.parse(String(data));
  } catch {
    return undefined;
  }
}

/** The real way to the service: HTTP for requests, a WebSocket for events. */
export class HttpTransport implements Transport {
  constructor(
    private readonly http: HttpInstance,
    private readonly socketClass?: WebSocketClass,
  ) {}

  request<Name extends OperationName>(name: Name, data: RequestOf<Name>, token: string) {
    const url = `${OPERATIONS_PATH}/${name}`;
    return this.http.request<AnswerOf<Name>>({
      url,
      data,
      headers: bearer(token),
      timeout: OPERATION_TIMEOUT_MS,
    });
  }

  async upload(file: UploadSource, token: string, { signal, onProgress }: UploadOptions = {}) {
    return this.http.request<UploadedFile>({
      url: UPLOAD_PATH,
      data: await fileForm(file),
      headers: bearer(token),
      signal,
      onUploadProgress: ({ progress }) => {
        if (progress !== undefined) onProgress?.(Math.round(progress * 100));
      },
    });
  }

  openSocket({ onOpen, onFrame, onClose }: SocketHandlers): Socket {
    const SocketClass: WebSocketClass = this.socketClass ?? WebSocket;
    const socket = new SocketClass(this.http.getUri({ url: SOCKET_PATH }).replace(/^http/, 'ws'));
    socket.addEventListener('open', onOpen);
    socket.addEventListener('message', ({ data }) => {
      const frame = parseFrame(data);
      // Going on after an unreadable frame would skip its events for good.
      if (frame) onFrame(frame);
      else onClose();
    });
    socket.addEventListener('error', onClose);
    socket.addEventListener('close', onClose);
    return { send: (frame) => socket.send(JSON.stringify(frame)), close: () => socket.close() };
  }
}
