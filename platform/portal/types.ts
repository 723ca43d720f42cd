import type { PropsWithChildren } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PortalProps extends PropsWithChildren {
  /** The host that shows the content; without one, or while there is none of that name, it shows in place. */
  hostName?: string;
  name?: string;
  /** Of the view that a phone puts around the content; a browser needs none. */
  style?: StyleProp<ViewStyle>;
}

export interface PortalHostProps {
  name: string;
  style?: StyleProp<ViewStyle>;
}
