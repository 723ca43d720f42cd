import { PixelRatio, StyleSheet, type TextStyle } from 'react-native';
import { C } from './palette';

export const BAR_HEIGHT = 58;

/** Leaves no single word on the last line. On a phone `textBreakStrategy` does it. */
const BALANCED = { textWrap: 'balance' } as object as TextStyle;

/** The looks that the primitives and the screens share. */
export const s = StyleSheet.create({
  // In a browser a text does not by itself shrink below its longest word.
  fill: { flex: 1, minWidth: 0 },
  column: { padding: 20, gap: 16 },
  centredColumn: {
    flexGrow: 1,
    justifyContent: 'center',
    alignSelf: 'center',
    width: '100%',
    maxWidth: 420,
    padding: 24,
    gap: 14,
  },
  portrait: { alignItems: 'center', gap: 10 },
  // On a zoomed page, or a phone with large text, the buttons beside it go under it before they squeeze a name. As the
  // only one that stretches it must have a width of its own: a phone counts its `flexBasis` as nothing.
  rowText: { flex: 1, minWidth: 100 * PixelRatio.getFontScale() },
  /** They go under the name together. */
  rowButtons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, maxWidth: '100%' },
  centredText: { textAlign: 'center', ...BALANCED },
  /** What cannot be undone keeps its distance from what is pressed every day. */
  apart: { marginTop: 24 },
  dimmed: { opacity: 0.6 },
  title: {
    maxWidth: '100%',
    fontSize: 28,
    fontWeight: '700',
    color: C.ink,
    textAlign: 'center',
    ...BALANCED,
  },
  p: { fontSize: 16, lineHeight: 23, color: C.soft },
  err: {
    fontSize: 15,
    color: C.red,
    textAlign: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    ...BALANCED,
  },
  // A name in Arabic letters would otherwise stand at the row's other end. A phone in Arabic turns "left" round.
  name: { maxWidth: '100%', fontSize: 17, fontWeight: '600', textAlign: 'left', color: C.ink },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: C.line,
    backgroundColor: C.white,
  },
  field: {
    minHeight: 52,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: C.line,
    borderRadius: 14,
    outlineColor: C.maroon,
    fontSize: 17,
    color: C.ink,
    backgroundColor: C.white,
  },
  btn: {
    minHeight: 50,
    paddingHorizontal: 14,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: C.maroon,
  },
  plain: { backgroundColor: 'transparent' },
  danger: { backgroundColor: 'transparent', borderWidth: 1, borderColor: C.red },
  btnText: { fontSize: 16, fontWeight: '600', color: C.cream, textAlign: 'center' },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    // On a zoomed page the last buttons would stand beyond the screen's edge.
    flexWrap: 'wrap',
    alignContent: 'stretch',
    justifyContent: 'flex-end',
    minHeight: BAR_HEIGHT,
    paddingHorizontal: 6,
    backgroundColor: C.maroon,
  },
  back: { fontSize: 36, lineHeight: 40, color: C.cream },
  barTitle: { fontSize: 20, fontWeight: '700', textAlign: 'left', color: C.cream },
});
