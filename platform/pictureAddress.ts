import { Image, type ImageSourcePropType } from 'react-native';

/** The address behind a picture source, also of one that is bundled with the app. */
export const addressOfPicture = (source: ImageSourcePropType): string | undefined =>
  Image.resolveAssetSource(source)?.uri;
