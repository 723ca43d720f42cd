import { useSyncExternalStore } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { keyboard } from '../../platform';
import { useAttachmentPickerContext } from '../root/contexts/AttachmentPickerContext';
import { useMessageInputContext } from '../root/contexts/MessageInputContext';
import type { MessageInputHeightStore } from '../root/MessageInputHeightStore';
import { useAttachmentPickerState } from '../root/state-hooks/useAttachmentPickerState';
import { useAtTheEnd } from '../root/useAtTheEnd';

const GAP = 16;

function followKeyboard(onChange: () => void) {
  const undos = [keyboard.onDidShow(onChange), keyboard.onDidHide(onChange)];
  return () => {
    for (const undo of undos) undo();
  };
}

export const useKeyboardVisibility = () => useSyncExternalStore(followKeyboard, keyboard.isVisible);

const takeBackHeight = (store: MessageInputHeightStore) => store.setHeight(0);

/** Keeps the composer clear of the safe area and the picker sheet, and publishes its own height. */
export function useComposerLayout(assumesKeyboard?: boolean) {
  const { messageInputFloating: isFloating, messageInputHeightStore } = useMessageInputContext();
  const { attachmentPickerBottomSheetHeight, attachmentSelectionBarHeight, bottomInset } =
    useAttachmentPickerContext();
  const { selectedPicker } = useAttachmentPickerState();
  const showsKeyboard = useKeyboardVisibility();
  const isKeyboardVisible = assumesKeyboard ?? showsKeyboard;
  const insets = useSafeAreaInsets();
  // A list under a floating composer would go on keeping room for one that has gone.
  useAtTheEnd(messageInputHeightStore, takeBackHeight);

  const gap = GAP + (isKeyboardVisible || selectedPicker ? 0 : insets.bottom);
  // The sheet is never lower than its bar, whatever lies under the screen.
  const sheetHeight = Math.max(attachmentSelectionBarHeight, attachmentPickerBottomSheetHeight - bottomInset);
  const pickerSpace = selectedPicker && !isKeyboardVisible ? sheetHeight : 0;
  return {
    bottom: pickerSpace + gap,
    isFloating,
    onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      messageInputHeightStore.setHeight(layout.height - (isFloating ? 0 : pickerSpace)),
    pickerSpace,
  };
}
