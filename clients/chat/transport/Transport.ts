import type {
  AnswerOf,
  ClientFrame,
  OperationName,
  RequestOf,
  ServerFrame,
  UploadedFile,
} from '../../protocol';
import type { Socket as AnySocket, SocketHandlers as AnySocketHandlers } from '../../shared';

export interface UploadSource {
  uri: string;
  name: string;
  type: string;
}

export interface UploadOptions {
  signal?: AbortSignal;
  /** Percent, 0 to 100. */
  onProgress?(percent: number): void;
  /** Whether the line may still carry what the system has taken, though nothing is heard of it. */
  mayBeUnderWay?(): boolean;
}

export type SocketHandlers = AnySocketHandlers<ServerFrame>;
export type Socket = AnySocket<ClientFrame>;

/**
 * The way to the service. A failure is an `Error` with a sentence for the user and the HTTP `status`, which is 0
 * when no answer came.
 */
export interface Transport {
  request<Name extends OperationName>(
    name: Name,
    body: RequestOf<Name>,
    token: string,
  ): Promise<AnswerOf<Name>>;
  upload(file: UploadSource, token: string, options?: UploadOptions): Promise<UploadedFile>;
  /** Calls no handler before it has returned. */
  openSocket(handlers: SocketHandlers): Socket;
}
