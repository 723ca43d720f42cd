/*
 * Keeps which pane of the picker is open as observable state, with none open at first.
 */
import { StateStore } from '../../clients/chat';

export type PickerPane = 'images' | 'files' | 'camera-photo' | 'camera-video' | 'polls' | 'commands';

export interface AttachmentPickerState {
  /** Absent while no pane is open. */
  selectedPicker?: PickerPane;
}

export class AttachmentPickerStore {
  readonly state = new StateStore<AttachmentPickerState>({});

  /**
   * Called without a pane, it clears the selection.
   */
  setSelectedPicker(selectedPicker?: PickerPane) {
    this.state.partialNext({ selectedPicker });
  }
}
