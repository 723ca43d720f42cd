import type { DerivedValue, SharedValue } from 'react-native-reanimated';
import { createScopedContext, useRequiredContext } from './scopedContext';

export interface BottomSheetContextValue {
  /** Animates the sheet out, tells its owner that it closed, then runs the callback. */
  close: (closeAnimationFinishedCallback?: () => void) => void;
  /** The same as `close`. */
  dismiss: (closeAnimationFinishedCallback?: () => void) => void;
  currentSnapIndex: SharedValue<number>;
  topSnapIndex: DerivedValue<number>;
}

const MISSING =
  'The useBottomSheetContext hook was called outside the BottomSheetContext Provider. Make sure you have configured BottomSheetModal component correctly.';

export const BottomSheetContext = createScopedContext<BottomSheetContextValue>('BottomSheetContext');
export const BottomSheetProvider = BottomSheetContext.Provider;
export const useBottomSheetContext = () => useRequiredContext(BottomSheetContext, MISSING);
