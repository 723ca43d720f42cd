import type { ComponentType, PropsWithChildren } from 'react';
import { Image, type ImageProps, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface ImageBackgroundProps extends PropsWithChildren<Omit<ImageProps, 'style'>> {
  ImageComponent?: ComponentType<ImageProps>;
  imageStyle?: ImageProps['style'];
  style?: StyleProp<ViewStyle>;
}

/** A box that an image fills from behind, with the children on top. */
export function ImageBackground({
  children,
  ImageComponent = Image,
  imageStyle,
  style,
  ...imageProps
}: ImageBackgroundProps) {
  // A packaged picture brings its own size, which would win over being pinned to the edges.
  const { height, width } = StyleSheet.flatten(style) ?? {};
  return (
    <View
      accessibilityIgnoresInvertColors
      importantForAccessibility={imageProps.importantForAccessibility}
      style={style}
    >
      <ImageComponent {...imageProps} style={[StyleSheet.absoluteFill, { height, width }, imageStyle]} />
      {children}
    </View>
  );
}
