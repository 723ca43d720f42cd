import { NativeHandlers } from './NativeHandlers';

/** The address to upload: a compressed copy when the picture's size is known and the quality asks for one. */
export async function compressedImageURI(
  { height, uri = '', width }: { height?: number; uri?: string; width?: number },
  compressImageQuality?: number,
): Promise<string> {
  if (!height || !width || typeof compressImageQuality !== 'number' || compressImageQuality === 1) return uri;
  return NativeHandlers.compressImage({ compressImageQuality, height, uri, width });
}
