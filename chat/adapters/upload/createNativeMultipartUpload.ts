import type { NativeMultipartPart } from '../../../platform';
import type { NativeMultipartRequest, NativeMultipartResponse } from '../../root/native/types';
import type { NativeMultipartUploader } from './createNativeMultipartUploader';
import { withoutCap } from './uploadProgress';

const LIBRARY_ADDRESS = /^(ph|assets-library):\/\//i;

export interface NativeMultipartUploadOptions {
  /** Finds the file behind the address of an item in the photo library. */
  getLocalAssetUri?: ((uri: string) => Promise<string | null | undefined>) | null;
  uploadIdFactory?: () => string;
  uploadMultipart?: NativeMultipartUploader;
}

const createUploadId = () => `dravel-upload-${Date.now()}-${Math.random().toString(16).slice(2)}`;

function sanitizeResolvedFileUri(resolved: string) {
  const uri = resolved.startsWith('/') ? `file://${resolved}` : resolved;
  return uri.startsWith('file://') ? uri.replace(/[#?].*/s, '') : uri;
}

/** The function for the handler `multipartUpload`. Absent without an uploader. */
export function createNativeMultipartUpload({
  getLocalAssetUri,
  uploadIdFactory = createUploadId,
  uploadMultipart,
}: NativeMultipartUploadOptions) {
  if (!uploadMultipart) return undefined;

  async function resolvePartUri(part: NativeMultipartPart): Promise<NativeMultipartPart> {
    if (part.kind !== 'file' || !LIBRARY_ADDRESS.test(part.uri)) return part;
    try {
      const resolved = await getLocalAssetUri?.(part.uri);
      return resolved ? { ...part, uri: sanitizeResolvedFileUri(resolved) } : part;
    } catch {
      // The native side may still be able to read the address as it is.
      return part;
    }
  }

  return async (request: NativeMultipartRequest): Promise<NativeMultipartResponse> =>
    uploadMultipart({
      ...request,
      parts: await Promise.all(request.parts.map(resolvePartUri)),
      progress: withoutCap(request.progress),
      uploadId: uploadIdFactory(),
    });
}
