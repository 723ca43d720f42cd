import type { ImageSourcePropType } from 'react-native';

/** A browser's bundler turns a bundled picture into its address, or into a record with one. */
export function addressOfPicture(source: ImageSourcePropType | string): string | undefined {
  const [first] = [source].flat();
  return typeof first === 'object' ? first.uri : first?.toString();
}
