import { type RefObject, useRef } from 'react';
import type { AttachmentPickerSheet } from '../../root/contexts/AttachmentPickerContext';

type SheetHandle = RefObject<AttachmentPickerSheet | null>;

function openPicker({ current: sheet }: SheetHandle) {
  if (sheet) sheet.snapToIndex(0);
  else {
    console.warn(
      'The attachment picker cannot open: its bottom sheet ref has no snapToIndex. Make sure the attachment picker is mounted.',
    );
  }
}

const closePicker = ({ current: sheet }: SheetHandle) => sheet?.close();

/** The handle to which the picker attaches its sheet while it is mounted, and the operations on such a handle. */
export function useAttachmentPickerBottomSheet() {
  const bottomSheetRef: SheetHandle = useRef(null);
  return { bottomSheetRef, closePicker, openPicker };
}
