/** The app's own screens look the same in the light and the dark scheme. `app.json` and `public/` repeat some of these. */
export const C = {
  maroon: '#7A1030',
  dark: '#54091F',
  cream: '#FFF4EC',
  page: '#FBF7F4',
  ink: '#2B1218',
  soft: '#7C666B',
  line: '#EADFDB',
  red: '#B3261E',
  white: '#FFFFFF',
  call: '#1D0B11',
  callButton: '#3A2228',
  backdrop: 'rgba(0, 0, 0, 0.4)',
} as const;
