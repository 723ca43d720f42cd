import { getDocumentAsync } from 'expo-document-picker';
import {
  getCameraPermissionsAsync,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker';
import type { ChosenFile, Pickers } from './types';

const filesOf = ({ assets }: ImagePickerResult): ChosenFile[] =>
  (assets ?? []).map(({ duration, fileName, fileSize, height, mimeType, uri, width }) => ({
    duration: duration ?? undefined,
    height,
    mimeType,
    name: fileName ?? undefined,
    size: fileSize,
    uri,
    width,
  }));

export const pickers: Pickers = {
  async askForCamera() {
    const { canAskAgain, granted } = await getCameraPermissionsAsync();
    if (granted) return 'granted';
    if (!canAskAgain) return 'blocked';
    return (await requestCameraPermissionsAsync()).granted ? 'granted' : 'refused';
  },
  camera: (mediaTypes, quality) => launchCameraAsync({ mediaTypes, quality }).then(filesOf),
  documents: async () => (await getDocumentAsync()).assets ?? [],
  library: (selectionLimit) =>
    launchImageLibraryAsync({
      allowsMultipleSelection: true,
      mediaTypes: ['images', 'videos'],
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Current,
      selectionLimit,
    }).then(filesOf),
  portrait: () =>
    launchImageLibraryAsync({ allowsEditing: true, aspect: [1, 1], mediaTypes: ['images'], quality: 1 }).then(
      filesOf,
    ),
};
