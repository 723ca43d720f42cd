import {
  Image,
  type ImageErrorEvent,
  type ImageLoadEvent,
  type ImageProps,
  Platform,
  StyleSheet,
  View,
} from 'react-native';
import { useIsSvg } from '../../root/view-hooks/useIsSvg';
import { SvgPicture } from './SvgPicture';

/** An image view that draws an SVG address as vectors, which the phone's own image view cannot. */
export function SvgAwareImage(props: ImageProps) {
  const { accessibilityLabel, onError, onLoad, onLoadEnd, source, style, testID } = props;
  const uri = source && typeof source === 'object' && 'uri' in source ? source.uri : undefined;
  if (!useIsSvg(uri) || !uri) {
    // In a browser the toolkit draws only this in a new view's first frame: a cached picture would flash.
    const fromFirstFrame = Platform.OS === 'web' && uri ? { uri } : undefined;
    return <Image defaultSource={fromFirstFrame} {...props} />;
  }

  const reportLoad = () => {
    onLoad?.({} as ImageLoadEvent);
    onLoadEnd?.();
  };
  const reportError = (error: unknown) => {
    onError?.({ nativeEvent: { error } } as ImageErrorEvent);
    onLoadEnd?.();
  };

  return (
    <View accessibilityLabel={accessibilityLabel} style={[styles.clipped, style]} testID={testID}>
      <SvgPicture key={uri} onError={reportError} onLoad={reportLoad} uri={uri} />
    </View>
  );
}

const styles = StyleSheet.create({ clipped: { overflow: 'hidden' } });
