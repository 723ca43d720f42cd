export type NativeMultipartPart =
  | { fieldName: string; kind: 'text'; value: string }
  | { fieldName: string; fileName: string; kind: 'file'; mimeType?: string; uri: string };

export interface NativeUploadHeader {
  name: string;
  value: string;
}

/** A native module that sends a multipart request straight from the files. */
export interface NativeUploaderModule {
  cancelUpload(uploadId: string): unknown;
  uploadMultipart(
    uploadId: string,
    url: string,
    method: string,
    headers: NativeUploadHeader[],
    parts: NativeMultipartPart[],
    progress: object,
    timeoutMs?: number,
  ): Promise<{
    body: string;
    headers?: NativeUploadHeader[] | null;
    status: number;
    statusText?: string | null;
  }>;
}

export interface NativeUploaderEvents {
  addListener(
    name: string,
    listener: (event: { loaded: number; total?: number | null; uploadId: string }) => void,
  ): { remove(): void };
}
