import { type ChatChannel, type PickedFile, StateStore } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

export type EditChannelImageAction = 'camera' | 'library' | 'reset';

export interface EditChannelDetailsState {
  currentName: string;
  initialImage?: string;
  initialName: string;
  /** Chosen in the sheet, and waiting until that has gone. */
  pendingAction: EditChannelImageAction | null;
  /** Absent while the picture is untouched, null when it was removed. */
  updatedImage?: PickedFile | null;
}

/** The name and picture in the edit form, until they are confirmed. The channel is read once. */
export class EditChannelDetailsStore {
  readonly state: StateStore<EditChannelDetailsState>;

  constructor(channel: ChatChannel) {
    const { image, name = '' } = channel.data?.custom ?? {};
    this.state = new StateStore<EditChannelDetailsState>({
      currentName: name,
      initialImage: image,
      initialName: name,
      pendingAction: null,
    });
  }

  setCurrentName(currentName: string) {
    this.state.partialNext({ currentName });
  }

  setUpdatedImage(updatedImage: PickedFile | null) {
    this.state.partialNext({ updatedImage });
  }

  setPendingAction(pendingAction: EditChannelImageAction | null) {
    this.state.partialNext({ pendingAction });
  }
}

export const isNameEdited = ({ currentName, initialName }: EditChannelDetailsState) =>
  currentName !== initialName;

export const isImageEdited = ({ initialImage, updatedImage }: EditChannelDetailsState) =>
  Boolean(updatedImage === null ? initialImage : updatedImage);

const isEdited = (state: EditChannelDetailsState) => isNameEdited(state) || isImageEdited(state);

export const useIsNameEdited = ({ state }: EditChannelDetailsStore) => useStateStore(state, isNameEdited);

export const useIsImageEdited = ({ state }: EditChannelDetailsStore) => useStateStore(state, isImageEdited);

export const useAreChannelDetailsEdited = ({ state }: EditChannelDetailsStore) =>
  useStateStore(state, isEdited);
