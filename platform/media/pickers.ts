import type { ImagePickerResult } from 'expo-image-picker';
import { moduleOf } from '../optionalModules';
import type { ChosenFile, Pickers } from './types';

const picker = () => moduleOf('imagePicker');

const filesOf = ({ assets }: ImagePickerResult): ChosenFile[] =>
  (assets ?? []).map((asset) => ({
    ...asset,
    duration: asset.duration ?? undefined,
    name: asset.fileName ?? undefined,
    size: asset.fileSize,
  }));

export const pickers: Pickers = {
  async askForCamera() {
    const { canAskAgain, granted } = await picker().getCameraPermissionsAsync();
    if (granted) return 'granted';
    if (!canAskAgain) return 'blocked';
    return (await picker().requestCameraPermissionsAsync()).granted ? 'granted' : 'refused';
  },
  camera: async (mediaTypes, quality) => picker().launchCameraAsync({ mediaTypes, quality }).then(filesOf),
  documents: async () => (await moduleOf('documentPicker').getDocumentAsync()).assets ?? [],
  library: async (selectionLimit) =>
    picker()
      .launchImageLibraryAsync({
        allowsMultipleSelection: true,
        mediaTypes: ['images', 'videos'],
        preferredAssetRepresentationMode: picker().UIImagePickerPreferredAssetRepresentationMode.Current,
        selectionLimit,
      })
      .then(filesOf),
  // The camera writes into a file of Expo's, which Expo deletes once it has the answer. An ended app never gets that:
  // `getPendingResultAsync` was made for it, but does not work yet, as Expo's own sources say.
  async lostShot(since) {
    const { Directory, File, Paths } = moduleOf('fileSystem');
    const folder = new Directory(Paths.cache, 'ImagePicker');
    const files = folder.exists ? folder.list().filter((each) => each instanceof File) : [];
    const shot = files.find(({ modificationTime, size }) => size && (modificationTime ?? 0) >= since);
    return shot && { size: shot.size, uri: shot.uri };
  },
  portrait: async () =>
    picker()
      .launchImageLibraryAsync({ allowsEditing: true, aspect: [1, 1], mediaTypes: ['images'], quality: 1 })
      .then(filesOf),
};
