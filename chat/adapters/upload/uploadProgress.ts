import type { RequestConfig } from '../../../clients/chat';
import { clamp } from '../../../common';
import type { NativeMultipartRequest } from '../../root/native/types';

/** The last bytes leave the phone long before the server has answered, so the progress waits below the end. */
const DEFAULT_CAP_PERCENT = 90;

function numeric(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

export const getCompletionProgressCap = (options: RequestConfig['uploadProgressOptions']) =>
  clamp(numeric(options?.completionProgressCap) ?? DEFAULT_CAP_PERCENT, 0, 100);

/** The options that are meant for the native side, if any. */
export function withoutCap(options: Record<string, unknown> = {}) {
  const { completionProgressCap: _, ...rest } = options;
  return Object.keys(rest).length ? rest : undefined;
}

/** Turns the native reports of one request into its progress events. Absent when nobody listens. */
export function createProgressReporter(config: RequestConfig): NativeMultipartRequest['onProgress'] {
  const given = [config.onUploadProgress, config.uploadProgress];
  const listeners = new Set(given.filter((listener) => typeof listener === 'function'));
  if (listeners.size === 0) return undefined;
  const cap = getCompletionProgressCap(config.uploadProgressOptions);
  let previous = 0;

  return (report) => {
    const sent = numeric(report.loaded) ?? 0;
    const total = numeric(report.total);
    const lengthComputable = total !== undefined && total > 0;
    const loaded = lengthComputable ? Math.min(sent, (total * cap) / 100) : sent;
    const event = {
      bytes: Math.max(0, numeric(loaded - previous) ?? 0),
      download: false,
      event: undefined,
      lengthComputable,
      loaded,
      progress: lengthComputable ? loaded / total : undefined,
      total,
      upload: true,
    } as const;
    previous = loaded;
    for (const listener of listeners) listener(event);
  };
}
