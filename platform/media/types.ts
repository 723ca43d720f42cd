export interface PixelSize {
  height: number;
  width: number;
}

/** A file as a picker tells of it. Only the address is sure to be known; a phone adds fields of its own. */
export interface ChosenFile extends Partial<PixelSize> {
  /** In milliseconds. */
  duration?: number;
  mimeType?: string;
  name?: string;
  size?: number;
  uri: string;
}

export type MediaKind = 'images' | 'videos';

/** A choice that was cancelled holds no file. */
export interface Pickers {
  /** "blocked" is a refusal that only the phone's settings can take back. */
  askForCamera(): Promise<'granted' | 'refused' | 'blocked'>;
  camera(kinds: MediaKind[], quality: number): Promise<ChosenFile[]>;
  documents(): Promise<ChosenFile[]>;
  /** What the camera has taken since then for an app that was ended behind it. */
  lostShot(since: number): Promise<ChosenFile | undefined>;
  /** A browser cannot hold the user to the limit. */
  library(limit?: number): Promise<ChosenFile[]>;
  /** One picture. A phone lets the user cut it square. */
  portrait(): Promise<ChosenFile[]>;
}

export interface Pictures {
  /** An upright JPEG copy of a photo. Formats that may be transparent or animated keep their address. */
  compress(uri: string, quality: number): Promise<string>;
  /** An upright JPEG copy of any picture that this phone or browser can read. */
  jpeg(uri: string, quality: number): Promise<string>;
  /** The size when shown upright. */
  measure(uri: string): Promise<PixelSize>;
  /** The picture's middle square, `side` pixels wide: a JPEG, or a PNG whose address ends so. */
  square(uri: string, side: number, quality: number): Promise<string>;
  /** The address of an upright JPEG from the start of a video. */
  videoStill(uri: string): Promise<string>;
}

export interface LocalFiles {
  /** Gives the address of the copy. An error answer of the server is a failure. */
  download(url: string, fileName: string): Promise<string>;
  remove(uri: string): Promise<void>;
  /** A browser that cannot share the file saves it. */
  share(uri: string, mimeType?: string): Promise<void>;
}

export interface LibraryAccess {
  /** "limited" when the app sees only a selection of the photos. */
  accessPrivileges?: string;
  status: string;
}

export interface LibraryAsset extends PixelSize {
  /** In seconds. */
  duration: number;
  filename?: string;
  id: string;
  mediaType: string;
  uri: string;
}

export interface LibraryPage {
  assets: LibraryAsset[];
  endCursor?: string;
  hasNextPage: boolean;
}

export interface PhotoLibrary {
  access(): Promise<LibraryAccess>;
  askForAccess(): Promise<LibraryAccess>;
  /** Photos and videos, those changed last coming first. */
  page(page: { after?: string; first: number }): Promise<LibraryPage>;
}

/** The native side of expo-media-library 57, as far as it is called here. */
export interface MediaLibraryModule {
  getAssetsAsync(query: {
    after?: string;
    first: number;
    mediaType: string[];
    sortBy: string[];
  }): Promise<LibraryPage>;
  getPermissionsAsync(writeOnly: boolean, kinds: string[]): Promise<LibraryAccess>;
  requestPermissionsAsync(writeOnly: boolean, kinds: string[]): Promise<LibraryAccess>;
}
