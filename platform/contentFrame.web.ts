// The safe-area package's frame does not follow a browser's window when that is resized.
export { useWindowDimensions as useContentFrame } from 'react-native';
