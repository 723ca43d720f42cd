import { hasModule, moduleOf } from '../optionalModules';
import type { PhotoLibrary } from './types';

const WRITE_ONLY = false;
// Left unnamed, the kinds would include sound, and the phone would ask for its music too.
const KINDS = ['photo', 'video'];

/** Absent unless the build has the module, which brings the permissions to read all photos with it. */
export const photoLibrary: PhotoLibrary | undefined = hasModule('mediaLibrary')
  ? {
      access: () => moduleOf('mediaLibrary').getPermissionsAsync(WRITE_ONLY, KINDS),
      askForAccess: () => moduleOf('mediaLibrary').requestPermissionsAsync(WRITE_ONLY, KINDS),
      page: (page) =>
        moduleOf('mediaLibrary').getAssetsAsync({
          ...page,
          mediaType: KINDS,
          sortBy: ['modificationTime DESC'],
        }),
    }
  : undefined;
