import { StyleSheet } from 'react-native';
import { C } from '../ui/palette';

/** The cards over a call's picture. */
export const notices = StyleSheet.create({
  column: {
    position: 'absolute',
    top: 12,
    alignSelf: 'center',
    width: '94%',
    maxWidth: 480,
    gap: 8,
    pointerEvents: 'box-none',
  },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingStart: 16,
    paddingVertical: 10,
    borderRadius: 14,
    backgroundColor: C.cream,
  },
  text: { color: C.ink },
});
