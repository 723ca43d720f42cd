import { useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWhileShown } from '../../../common';
import { aim } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { useScreenOrientation } from '../../root/view-hooks/dimensions';
import { getBottomSheetMaxHeight } from './geometry';
import { slideOut, useSheetDrag, useSheetMotion } from './useSheetMotion';

export const AFTER_CLOSE_MS = 100;

export interface BottomSheetOptions {
  /** Sizes the base snap point to the content; `height` is then an upper bound. */
  enableDynamicSizing?: boolean;
  /** The resting height. By default half of the window. */
  height?: number;
  /** Mounts the content only once the panel has slid in. Has no effect with dynamic sizing. */
  lazy?: boolean;
  /** The sheet wants to be hidden: answer by setting `visible` to false. */
  onClose: () => void;
}

export function useBottomSheet({ enableDynamicSizing = false, height, lazy, onClose }: BottomSheetOptions) {
  const { height: windowHeight } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const isLandscape = useScreenOrientation() === 'landscape';
  const maxHeight = getBottomSheetMaxHeight({ height: windowHeight, insets, isLandscape });

  const [hasContent, setHasContent] = useState(!lazy || enableDynamicSizing);
  const showContent = useStableCallback(() => setHasContent(true));
  // A slide can end after its sheet has gone, and `onClose` would then shut the next one.
  const requestClose = useStableCallback(useWhileShown(() => onClose()));
  const sheet = useSheetMotion(
    { enableDynamicSizing, height: height ?? windowHeight / 2, maxHeight },
    showContent,
  );
  const drag = useSheetDrag(sheet, hasContent, requestClose);

  const afterClose = useRef<() => void>(undefined);
  const finishClose = useStableCallback(() => {
    setTimeout(() => {
      requestClose();
      afterClose.current?.();
    }, AFTER_CLOSE_MS);
  });
  const close = useStableCallback((closeAnimationFinishedCallback?: () => void) => {
    if (sheet.phase.get() === 'closing') return;
    afterClose.current = closeAnimationFinishedCallback;
    // It still takes presses while it slides.
    aim.renew();
    slideOut(sheet, finishClose);
  });

  const { currentSnapIndex, topSnapIndex } = sheet;
  const context = useMemo(
    () => ({ close, currentSnapIndex, dismiss: close, topSnapIndex }),
    [close, currentSnapIndex, topSnapIndex],
  );
  const measureContent = ({ nativeEvent }: LayoutChangeEvent) =>
    sheet.contentHeight.set(Math.ceil(nativeEvent.layout.height));

  return { bottomInset: insets.bottom, context, drag, hasContent, measureContent, requestClose, sheet };
}
