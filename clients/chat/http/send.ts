import { noNetworkError } from '../../shared';
import type { RawResponse, RequestConfig } from './types';

function headersOf({ headers, data }: RequestConfig): Record<string, string> {
  const given = Object.entries(headers?.toJSON() ?? {}).flatMap(([name, value]) =>
    value === undefined ? [] : [[name, [value].flat().join(', ')]],
  );
  // A form names its own type, with the boundary between its entries.
  const isJson = data !== undefined && !(data instanceof FormData);
  return { ...(isJson && { 'content-type': 'application/json' }), ...Object.fromEntries(given) };
}

const bodyOf = ({ data }: RequestConfig) => (data instanceof FormData ? data : JSON.stringify(data));

async function sendWithFetch(uri: string, config: RequestConfig): Promise<RawResponse> {
  const { method = 'POST', signal } = config;
  const init = { method, signal, headers: headersOf(config), body: bodyOf(config) };
  try {
    const response = await fetch(uri, init);
    return { status: response.status, data: await response.text() };
  } catch {
    throw noNetworkError();
  }
}

function sendWithProgress(uri: string, config: RequestConfig): Promise<RawResponse> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    let sent = 0;
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      const known = lengthComputable && total > 0 ? { total, progress: loaded / total } : {};
      const bytes = loaded - sent;
      sent = loaded;
      config.onUploadProgress?.({
        ...known,
        bytes,
        download: false,
        event: undefined,
        lengthComputable,
        loaded,
        upload: true,
      });
    };
    request.onload = () => resolve({ status: request.status, data: request.responseText });
    request.onerror = () => reject(noNetworkError());
    request.onabort = () => reject(noNetworkError());
    config.signal?.addEventListener('abort', () => request.abort());
    request.open(config.method ?? 'POST', uri);
    for (const [name, value] of Object.entries(headersOf(config))) request.setRequestHeader(name, value);
    request.send(bodyOf(config));
  });
}

const canReportProgress = () => typeof XMLHttpRequest !== 'undefined';

/** Only `XMLHttpRequest` tells how much of a body was sent, and Node has none. */
export function send(uri: string, config: RequestConfig): Promise<RawResponse> {
  const withProgress = config.data instanceof FormData && canReportProgress();
  return withProgress ? sendWithProgress(uri, config) : sendWithFetch(uri, config);
}
