import type { StyleProp, ViewStyle } from 'react-native';

export interface VideoSize {
  width: number;
  height: number;
}

export interface VideoViewProps {
  stream: MediaStream;
  mirror?: boolean;
  /** "contain" unless given. */
  objectFit?: 'contain' | 'cover';
  /** A phone draws video outside the order of its views: a picture that lies over another needs the higher number. */
  zOrder?: number;
  style?: StyleProp<ViewStyle>;
  /** Tells that the first frame shows. Until then the view is empty. */
  onPicture?: () => void;
}
