/** The browser's alert follows the system's scheme, as a phone's does. */
export const ALERT_COLOURS = {
  light: {
    surface: '#FFFFFF',
    title: '#1F1A1B',
    message: '#564E50',
    button: '#F2EEEF',
    destructive: '#B3261E',
    backdrop: '#00000066',
  },
  dark: {
    surface: '#2B2728',
    title: '#F7F2F3',
    message: '#D3CACC',
    button: '#3F3A3B',
    destructive: '#FFB4AB',
    backdrop: '#00000099',
  },
};
