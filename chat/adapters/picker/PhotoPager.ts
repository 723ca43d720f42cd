import { type PickedFile, StateStore } from '../../../clients/chat';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import type { PhotoPage } from '../../root/native/types';

export const IOS_LIMITED_DEEPLINK = 'ios-limited-library';

/** A photo or a video, or the entry that leads to more of a limited library. */
export type PickerEntry = PickedFile | { uri: typeof IOS_LIMITED_DEEPLINK };

export const isIosLimited = (entry: { uri?: string }): entry is { uri: typeof IOS_LIMITED_DEEPLINK } =>
  entry.uri === IOS_LIMITED_DEEPLINK;

export interface PhotoPagerState {
  entries: PickerEntry[];
  hasFailed: boolean;
}

function withFirstPage(shown: PickerEntry[], { assets, iOSLimited }: PhotoPage): PickerEntry[] {
  const entries: PickerEntry[] = iOSLimited ? [{ uri: IOS_LIMITED_DEEPLINK }, ...assets] : assets;
  const isUnchanged = entries.every(({ uri }, index) => uri === shown[index]?.uri);
  return isUnchanged ? shown.slice(0, entries.length) : entries;
}

/** A cursor counts from the newest photo, so one that is taken meanwhile pushes a shown one into the next page. */
function withLaterPage(shown: PickerEntry[], { assets }: PhotoPage): PickerEntry[] {
  const known = new Set(shown.map(({ uri }) => uri));
  return [...shown, ...assets.filter(({ uri }) => !known.has(uri))];
}

/** Reads the photo library, one page at a time. */
export class PhotoPager {
  readonly state = new StateStore<PhotoPagerState>({ entries: [], hasFailed: false });
  private cursor?: string;
  private hasNextPage = true;
  private isLoading = false;
  private isStale = false;

  constructor(private readonly pageSize: number) {}

  /** Never rejects. */
  async loadMore(): Promise<void> {
    const { getPhotos } = NativeHandlers;
    if (!getPhotos || !this.hasNextPage || this.isLoading) return;
    const after = this.cursor;
    this.isLoading = true;
    try {
      const page = await getPhotos({ after, first: this.pageSize });
      this.cursor = page.endCursor;
      this.hasNextPage = Boolean(page.hasNextPage);
      const { entries } = this.state.getLatestValue();
      this.state.next({ entries: (after ? withLaterPage : withFirstPage)(entries, page), hasFailed: false });
    } catch {
      this.state.partialNext({ hasFailed: true });
    }
    this.isLoading = false;
    if (this.isStale) await this.restart();
  }

  /** Back to the first page, once a running load has ended. */
  async restart(): Promise<void> {
    this.isStale = this.isLoading;
    if (this.isLoading) return;
    this.cursor = undefined;
    this.hasNextPage = true;
    await this.loadMore();
  }
}
