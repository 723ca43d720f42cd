/*
 * Sends a chat client's requests through the native uploader when their body is a form with a file
 * in it. An interceptor gives such a request its own adapter, which reads the parts, calls the
 * registered handler and shapes the answer into an adapter response. Other requests pass through
 * unchanged.
 */
import type { AdapterResponse, DravelChat, HttpInstance, RequestConfig } from '../../../clients/chat';
import { isNativeMultipartUploadAvailable, NativeHandlers } from '../../root/native/NativeHandlers';
import { NO_RESPONSE } from './createNativeMultipartUploader';
import { getNativeMultipartParts } from './multipartParts';
import { createProgressReporter, withoutCap } from './uploadProgress';

/**
 * Drops headers without a value and joins lists, so `['a', 'b']` is sent as 'a, b'.
 */
const headersOf = ({ headers }: RequestConfig): Record<string, string> =>
  Object.fromEntries(
    Object.entries(headers?.toJSON() ?? {})
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, [value].flat().join(', ')]),
  );

/** Parsing the body and judging the status are left to `http`. */
export async function nativeMultipartHttpAdapter(
  http: Pick<HttpInstance, 'getUri'>,
  config: RequestConfig,
): Promise<AdapterResponse> {
  // The interceptor only tests the body and keeps no parts, so they are read again here.
  const parts = getNativeMultipartParts(config.data);
  if (!parts) {
    throw new Error(
      'Native multipart upload: the request body changed after it was routed to the native uploader.',
    );
  }
  const response = await NativeHandlers.multipartUpload?.({
    headers: headersOf(config),
    method: (config.method || 'POST').toUpperCase(),
    onProgress: createProgressReporter(config),
    parts,
    progress: withoutCap(config.uploadProgressOptions),
    signal: config.signal,
    timeoutMs: config.timeout,
    url: http.getUri(config),
  });
  if (!response) throw new Error(NO_RESPONSE);
  const { body: data, headers = {}, status, statusText = '' } = response;
  return { config, data, headers, request: undefined, status, statusText };
}

/**
 * Holds the clients weakly, so that remembering one doesn't keep it in memory.
 */
const routedClients = new WeakSet<object>();

/** From now on the client's requests that carry a file go through the phone's native uploader, where there is one. */
export function installNativeMultipartAdapter(client: Pick<DravelChat, 'http'>): void {
  // A client turned away for want of an uploader isn't recorded, so a later call can still route
  // it.
  if (!isNativeMultipartUploadAvailable() || routedClients.has(client)) return;
  const { http } = client;
  const adapter = (config: RequestConfig) => nativeMultipartHttpAdapter(http, config);
  http.addRequestInterceptor((config) =>
    getNativeMultipartParts(config.data) ? { ...config, adapter } : config,
  );
  routedClients.add(client);
}
