import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { keyboard, onBackPress } from '../../../platform';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useStableCallback } from '../../root/useStableCallback';

const SHUT = -1;
const OPEN = 0;
const SPRING = { dampingRatio: 1, duration: 200, overshootClamping: true };

/** Moves the sheet as its handle is told, and keeps the selection in step. `position` runs from -1 (shut) to 0. */
export function usePickerSheet() {
  const { attachmentPickerStore: store, bottomSheetRef, closePicker } = useAttachmentPickerContext();
  const position = useSharedValue(SHUT);
  const target = useRef(SHUT);
  // Absent until it first opens: most visits to a chat attach nothing.
  const [isOpen, setIsOpen] = useState<boolean>();
  const hasSelection = useStableCallback(() => Boolean(store.state.getLatestValue().selectedPicker));

  // A pane that was chosen while the sheet rose stays chosen.
  const arrive = useStableCallback(() => {
    if (target.current === OPEN && !hasSelection()) store.setSelectedPicker('images');
  });

  const snapToIndex = useStableCallback((wanted: number) => {
    const index = wanted < OPEN ? SHUT : OPEN;
    if (index === SHUT) store.setSelectedPicker();
    if (index === target.current) return;
    target.current = index;
    setIsOpen(index === OPEN);
    position.set(
      withSpring(index, SPRING, (isFinished) => {
        'worklet';
        if (isFinished) scheduleOnRN(arrive);
      }),
    );
  });

  useImperativeHandle(bottomSheetRef, () => ({ close: () => snapToIndex(SHUT), snapToIndex }), [snapToIndex]);
  useEffect(() => keyboard.onDidShow(closePicker), [closePicker]);
  // Without a sheet the composer must keep no room for one.
  useEffect(() => () => store.setSelectedPicker(), [store]);

  // Added at each opening, so that it is asked before the screen's own handler.
  useEffect(() => {
    if (!isOpen) return;
    return onBackPress(() => {
      if (!hasSelection()) return false;
      closePicker();
      return true;
    });
  }, [closePicker, hasSelection, isOpen]);

  return { isOpen: isOpen ?? false, position, wasOpened: isOpen !== undefined };
}
