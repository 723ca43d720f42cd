import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet } from 'react-native';
import type { CallTheme } from '../../providers/theme/defaultTheme';

export const COVER = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

export const CENTRED = { alignItems: 'center', justifyContent: 'center' } as const;

export const square = (side: number) => ({ height: side, width: side });

export const clearOfInsets = ({ variants: { insets } }: CallTheme) => ({
  paddingTop: insets.top,
  paddingRight: insets.right,
  paddingBottom: insets.bottom,
  paddingLeft: insets.left,
});

/** These stand first in a list of styles, so that the theme's slot wins over them. */
export const common = StyleSheet.create({
  fill: { flex: 1 },
  row: { flexDirection: 'row' },
  pressed: { opacity: 0.2 },
});

export interface Size {
  width: number;
  height: number;
}

/** A view's size, unset before its first layout, and the handler that learns it. */
export function useMeasuredSize() {
  const [size, setSize] = useState<Size>();
  const onLayout = useCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    setSize((before) => (before?.width === width && before.height === height ? before : { width, height }));
  }, []);
  return [size, onLayout] as const;
}
