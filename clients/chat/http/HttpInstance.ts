import { isGatewayStatus } from '../../protocol';
import { noNetworkError, RequestError } from '../../shared';
import { CanceledError, isCanceledError } from './errors';
import { send } from './send';
import type { HeaderValues, RawResponse, RequestConfig, UploadProgressEvent } from './types';

const DEFAULT_TIMEOUT_MS = 30_000;
/**
 * The system takes a megabyte of an upload at once, before the line has carried any of it. One of 64 kbit/s needs 7 minutes
 * for three.
 */
const LONGEST_SILENCE_MS = 600_000;
const LOOK_EVERY_MS = 1000;

type Interceptor = (config: RequestConfig) => RequestConfig;
export type RequestOptions = Omit<RequestConfig, 'headers'> & { url: string; headers?: HeaderValues };

function parse(data: unknown): unknown {
  if (typeof data !== 'string') return data;
  try {
    return JSON.parse(data);
  } catch {
    return undefined;
  }
}

function bodyOfGoodAnswer({ data, status }: RawResponse): unknown {
  if (isGatewayStatus(status)) throw noNetworkError();
  const body = parse(data);
  const isRecord = typeof body === 'object' && body !== null;
  // A page in place of JSON, from a hotel's network for one, is no success either.
  if (status >= 200 && status < 300 && isRecord) return body;
  const sentence = isRecord && 'error' in body && typeof body.error === 'string' ? body.error : undefined;
  throw new RequestError(sentence ?? 'Something went wrong.', status);
}

/** Every request of a client passes through its one instance. */
export class HttpInstance {
  private readonly interceptors: Interceptor[] = [];
  readonly baseURL: string;

  constructor(baseURL: string) {
    this.baseURL = baseURL.replace(/\/+$/, '');
  }

  addRequestInterceptor(step: Interceptor): void {
    this.interceptors.push(step);
  }

  getUri({ url = '' }: RequestConfig): string {
    return /^https?:/i.test(url) ? url : this.baseURL + url;
  }

  /** Gives the parsed body, and rejects with a `RequestError` or a `CanceledError`. */
  async request<Answer>({ headers = {}, ...options }: RequestOptions): Promise<Answer> {
    const first: RequestConfig = { ...options, headers: { toJSON: () => headers } };
    const config = this.interceptors.reduce((sofar, step) => step(sofar), first);
    if (config.signal?.aborted) throw new CanceledError();
    return bodyOfGoodAnswer(await this.sendWatched(config)) as Answer;
  }

  /** Cancelling and the time limit are handled here, so that they read the same on every transport. */
  private sendWatched(config: RequestConfig): Promise<RawResponse> {
    const controller = new AbortController();
    const listeners = new Set([config.onUploadProgress, config.uploadProgress]);
    let timer: ReturnType<typeof setTimeout> | undefined;
    let cancel = () => {};

    return new Promise<RawResponse>((resolve, reject) => {
      const giveUp = (error: Error) => {
        reject(error);
        controller.abort();
      };
      // What never began is not under way.
      let heardAt = 0;
      const look = () => {
        if (Date.now() - heardAt < LONGEST_SILENCE_MS && config.mayBeUnderWay?.())
          timer = setTimeout(look, LOOK_EVERY_MS);
        else giveUp(noNetworkError());
      };
      const restartClock = () => {
        clearTimeout(timer);
        timer = setTimeout(look, config.timeout || DEFAULT_TIMEOUT_MS);
      };
      const onUploadProgress = (event: UploadProgressEvent) => {
        heardAt = Date.now();
        restartClock();
        for (const listener of listeners) listener?.(event);
      };
      cancel = () => giveUp(new CanceledError());
      config.signal?.addEventListener('abort', cancel);
      restartClock();

      const { signal } = controller;
      const watched = { ...config, onUploadProgress, signal, uploadProgress: undefined };
      const sending = config.adapter?.(watched) ?? send(this.getUri(config), watched);
      sending.then(resolve, (error) => reject(isCanceledError(error) ? new CanceledError() : error));
    }).finally(() => {
      clearTimeout(timer);
      config.signal?.removeEventListener('abort', cancel);
    });
  }
}
