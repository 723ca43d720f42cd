import type { ComponentType } from 'react';
import type { ImageProps } from 'react-native';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useChatConfigContext } from '../root/contexts/ChatConfigContext';
import { getResizedImageUrl } from '../ui/image/getResizedImageUrl';
import { useSmallCopy } from '../ui/image/useSmallCopy';

export interface ThumbnailProps extends Omit<ImageProps, 'source'> {
  /** Draws the picture in place of the registry's component. */
  ImageComponent?: ComponentType<ImageProps>;
  side: number;
  uri?: string;
}

/** A small square picture, which the service sends no larger than it is shown. */
export function Thumbnail({ ImageComponent, side, uri: original, ...props }: ThumbnailProps) {
  const { resizableCDNHosts } = useChatConfigContext();
  const components = useComponentsContext();
  const uri = useSmallCopy(original);
  if (!uri) return null;
  const Picture = ImageComponent ?? components.ImageComponent;
  const resized = getResizedImageUrl({
    height: side,
    resizableCDNHosts,
    resize: 'crop',
    url: uri,
    width: side,
  });
  return <Picture source={{ uri: resized }} {...props} />;
}
