import type { ComponentType } from 'react';
import { Image, type ImageProps, Platform, StyleSheet } from 'react-native';
import { isLocalUrl, makeImageCompatibleUrl } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useSmallCopy } from '../../ui/image/useSmallCopy';

export interface GalleryImageProps extends Omit<ImageProps, 'source'> {
  /** Draws a remote picture in place of the registry's. */
  ImageComponent?: ComponentType<ImageProps>;
  uri: string;
}

/** A picture that fills its parent and, if it is cached, is there from the first frame. */
export function GalleryImage({
  accessibilityLabel,
  ImageComponent,
  style,
  uri,
  ...image
}: GalleryImageProps) {
  const { t } = useTranslationContext();
  const registry = useComponentsContext();
  const shown = useSmallCopy(uri);
  if (shown === undefined) return null;
  const source = { uri: makeImageCompatibleUrl(shown) };
  const Picture = isLocalUrl(source.uri) ? Image : (ImageComponent ?? registry.ImageComponent);
  return (
    <Picture
      accessibilityLabel={accessibilityLabel ?? t('attachment.image.accessibilityLabel', 'Gallery Image')}
      // In a browser the toolkit draws only this in a new view's first frame.
      defaultSource={Platform.OS === 'web' ? source : undefined}
      fadeDuration={0}
      {...image}
      source={source}
      style={[StyleSheet.absoluteFill, style]}
    />
  );
}
