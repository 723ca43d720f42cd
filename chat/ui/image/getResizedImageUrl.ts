import { PixelRatio } from 'react-native';
import { chatConfigContextDefaultvalue } from '../../root/contexts/ChatConfigContext';

export interface GetResizedImageUrlParams {
  /** In points, as is `width`. */
  height?: number | string;
  resizableCDNHosts?: string[];
  /** "clip" fits the picture inside the box. A view that covers its box needs "crop", or it blows the picture up. */
  resize?: 'clip' | 'crop' | 'fill' | 'scale';
  url: string;
  width?: number | string;
}

const toPixels = (points?: number | string) => Math.round(Number(points) * PixelRatio.get());

/** The address of the picture at the size it is shown in, where the service can resize it; else `url` itself. */
export function getResizedImageUrl({
  height,
  resizableCDNHosts = chatConfigContextDefaultvalue.resizableCDNHosts,
  resize = 'clip',
  url,
  width,
}: GetResizedImageUrlParams): string {
  const [h, w] = [toPixels(height), toPixels(width)];
  if (!(h || w) || !resizableCDNHosts?.some((host) => url.includes(host))) return url;
  try {
    const address = new URL(url);
    const query = address.searchParams;
    if (!query.get('oh') || !query.get('ow')) return url;
    if (h) query.set('h', String(h));
    if (w) query.set('w', String(w));
    query.set('resize', resize);
    return address.toString();
  } catch (error) {
    console.warn(error);
    return url;
  }
}
