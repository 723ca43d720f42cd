/*
 * Carries operations and uploads over one HTTP instance and opens the socket at an address which
 * that instance builds, so all three share its base address. Requests and uploads get their
 * headers from one place, and a failure is passed on to the caller as it comes.
 */
import {
  type AnswerOf,
  OPERATIONS_PATH,
  type OperationName,
  type RequestOf,
  SOCKET_PATH,
  UPLOAD_PATH,
  type UploadedFile,
} from '../../protocol';
import { openWebSocket, type WebSocketClass } from '../../shared';
import { fileForm, type ReadFile } from '../http/fileForm';
import type { HttpInstance } from '../http/HttpInstance';
import type { Socket, SocketHandlers, Transport, UploadOptions, UploadSource } from './Transport';

const OPERATION_TIMEOUT_MS = 15_000;

/** The real way to the service: HTTP for requests, a WebSocket for events. */
export class HttpTransport implements Transport {
  constructor(
    private readonly http: HttpInstance,
    private readonly socketClass?: WebSocketClass,
    /** Which kit and device speak. The kit says so only once the socket is open, so it goes with the requests. */
    private readonly identify?: () => string,
    private readonly readFile?: ReadFile,
  ) {}

  request<Name extends OperationName>(name: Name, data: RequestOf<Name>, token: string) {
    const url = `${OPERATIONS_PATH}/${name}`;
    return this.http.request<AnswerOf<Name>>({
      url,
      data,
      headers: this.headersFor(token),
      timeout: OPERATION_TIMEOUT_MS,
    });
  }

  /**
   * Has no time limit of its own, unlike an operation, since a large file may take long; the
   * caller can end it through `signal`.
   */
  async upload(file: UploadSource, token: string, options: UploadOptions = {}) {
    const { signal, onProgress, mayBeUnderWay } = options;
    return this.http.request<UploadedFile>({
      url: UPLOAD_PATH,
      data: await fileForm(file, this.readFile),
      headers: this.headersFor(token),
      signal,
      mayBeUnderWay,
      // Progress is a fraction, so 0.256 is reported as 26. When the total size is unknown there
      // is no fraction, and nothing is reported.
      onUploadProgress: ({ progress }) => {
        if (progress !== undefined) onProgress?.(Math.round(progress * 100));
      },
    });
  }

  openSocket(handlers: SocketHandlers): Socket {
    return openWebSocket(this.http.getUri({ url: SOCKET_PATH }), handlers, this.socketClass);
  }

  /**
   * Built anew for each request, because the token may have been replaced in between.
   */
  private headersFor(token: string) {
    return { authorization: `Bearer ${token}`, ...(this.identify && { 'x-dravel-client': this.identify() }) };
  }
}
