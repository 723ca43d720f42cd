import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** The left and right safe-area insets as paddings. An inset of 0 is left out, so it overrides nothing. */
export function useHorizontalInsets(): { paddingLeft?: number; paddingRight?: number } {
  const { left, right } = useSafeAreaInsets();
  return useMemo(
    () => ({ ...(left > 0 && { paddingLeft: left }), ...(right > 0 && { paddingRight: right }) }),
    [left, right],
  );
}
