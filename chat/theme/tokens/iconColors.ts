import { foundations } from './foundations';

const { colors } = foundations;

/** Colours that belong to a drawing and follow neither scheme nor theme. */
export const iconColors = {
  unset: 'black',
  loading: '#006CFF',
  onMark: colors.baseWhite,
  pageFold: colors.baseTransparentWhite50,
  archive: colors.yellow500,
  audio: colors.violet500,
  code: colors.cyan500,
  document: colors.blue500,
  giphy: colors.purple500,
  imgur: colors.green400,
  otherFile: colors.slate500,
  pdf: colors.red500,
  presentation: colors.yellow400,
  spreadSheet: colors.green500,
  video: colors.purple500,
};
