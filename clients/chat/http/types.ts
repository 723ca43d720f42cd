export interface UploadProgressEvent {
  /** Sent since the previous event. */
  bytes: number;
  download: false;
  event: undefined;
  lengthComputable: boolean;
  loaded: number;
  /** From 0 to 1. */
  progress?: number;
  total?: number;
  upload: true;
}

export type HeaderValues = Record<string, string | string[] | undefined>;

export interface RequestConfig {
  /** A path below the base address, or a whole address. */
  url?: string;
  /** A form travels as it is, anything else as JSON. */
  data?: unknown;
  headers?: { toJSON(): HeaderValues };
  /** POST when absent. */
  method?: string;
  /** Milliseconds without a sign of life; an upload that makes progress never runs into it. */
  timeout?: number;
  /** Whether an upload that has begun may still be on its way. Asked once the time is over, and from then on. */
  mayBeUnderWay?(): boolean;
  signal?: AbortSignal;
  uploadProgressOptions?: { completionProgressCap?: number | string; [other: string]: unknown };
  onUploadProgress?(event: UploadProgressEvent): void;
  uploadProgress?(event: UploadProgressEvent): void;
  /** Sends the request in place of the own transport. It neither parses the body nor judges the status. */
  adapter?(config: RequestConfig): Promise<AdapterResponse>;
}

export interface RawResponse {
  data: unknown;
  status: number;
}

export interface AdapterResponse extends RawResponse {
  config: RequestConfig;
  headers: object;
  request: undefined;
  statusText: string;
}
