import { useSafeAreaFrame } from 'react-native-safe-area-context';

/** The size of the nearest safe-area provider. In a browser it is the window's. */
export const useContentFrame: () => { height: number; width: number } = useSafeAreaFrame;
