/*
 * Gives a component the `selectedPicker` of the store that the attachment picker context carries,
 * and no other field of its state.
 */
import type { AttachmentPickerState } from '../AttachmentPickerStore';
import { useAttachmentPickerContext } from '../contexts/AttachmentPickerContext';
import { useStateStore } from '../useStateStore';

const selectPane = ({ selectedPicker }: AttachmentPickerState) => ({ selectedPicker });

export const useAttachmentPickerState = () =>
  useStateStore(useAttachmentPickerContext().attachmentPickerStore.state, selectPane);
