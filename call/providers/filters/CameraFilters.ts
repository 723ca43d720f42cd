import type { ImageSourcePropType } from 'react-native';
import { BehaviorSubject } from 'rxjs';
import type { Call } from '../../../clients/call';
import { addressOfPicture } from '../../../platform';
import type { VideoFiltersLib } from '../optionalLibraries';

export type BlurIntensity = 'light' | 'medium' | 'heavy';

export interface BackgroundFilter {
  blur?: BlurIntensity;
  image?: ImageSourcePropType;
}

interface FilterRequest {
  filter: BackgroundFilter;
  /** What the camera's tracks know the filter by. */
  name: string;
  /** Filters of one family are registered together, once. */
  family: string;
  register(): Promise<unknown>;
  trace: string;
}

type FilteredTrack = MediaStreamTrack & { _setVideoEffect?(name: string | null): void };

const BACKGROUND_BLURS = {
  light: 'BackgroundBlurLight',
  medium: 'BackgroundBlurMedium',
  heavy: 'BackgroundBlurHeavy',
};
const VIDEO_BLURS = { light: 'BlurLight', medium: 'BlurMedium', heavy: 'BlurHeavy' };

const knownLevel = (level: BlurIntensity) => (level === 'light' || level === 'heavy' ? level : 'medium');

function setEffect(stream: MediaStream | undefined, name: string | null) {
  for (const track of (stream?.getVideoTracks() ?? []) as FilteredTrack[]) {
    // Whoever asked for a blur must not believe in one that is not there.
    if (name && !track._setVideoEffect) throw new Error('This camera takes no filters.');
    track._setVideoEffect?.(name);
  }
}

/** The filter on the own camera. Of requests that overlap, the last one holds. */
export class CameraFilters {
  readonly current$ = new BehaviorSubject<BackgroundFilter | undefined>(undefined);
  private call?: Call;
  private requested?: string;
  /** What a new stream gets. Never a name that is still being registered, which would leave it unfiltered. */
  private applied?: string;
  private readonly registered = new Set<string>();

  constructor(private readonly library: VideoFiltersLib) {}

  readonly applyBackgroundBlurFilter = (blur: BlurIntensity) =>
    this.apply({
      filter: { blur },
      name: BACKGROUND_BLURS[knownLevel(blur)],
      family: 'BackgroundBlur',
      register: () => this.library.registerBackgroundBlurVideoFilters(),
      trace: 'backgroundFilters.apply',
    });

  readonly applyVideoBlurFilter = (blur: BlurIntensity) =>
    this.apply({
      filter: { blur },
      name: VIDEO_BLURS[knownLevel(blur)],
      family: 'Blur',
      register: () => this.library.registerBlurVideoFilters(),
      trace: 'videoFilters.apply',
    });

  readonly applyBackgroundImageFilter = async (image: ImageSourcePropType) => {
    const name = `VirtualBackground-${addressOfPicture(image)}`;
    await this.apply({
      filter: { image },
      name,
      family: name,
      register: () => this.library.registerVirtualBackgroundFilter(image),
      trace: 'backgroundFilters.apply',
    });
  };

  readonly disableAllFilters = () => {
    this.call?.tracer.trace('backgroundFilters.disableAll', null);
    this.clear();
  };

  /** Keeps the filter on this call's camera, which has a new stream each time that it opens. Gives the undo. */
  follow(call: Call): () => void {
    this.call = call;
    const subscription = call.camera.state.mediaStream$.subscribe((stream) => {
      if (this.applied) setEffect(stream, this.applied);
    });
    return () => {
      subscription.unsubscribe();
      this.clear();
      this.call = undefined;
      this.registered.clear();
      this.library.unregisterAllFilters?.().catch(() => {});
    };
  }

  private async apply({ family, filter, name, register, trace }: FilterRequest): Promise<void> {
    this.requested = name;
    if (!this.registered.has(family)) {
      await register();
      if (this.requested !== name) return;
      this.registered.add(family);
    }
    this.call?.tracer.trace(trace, name);
    setEffect(this.call?.camera.state.mediaStream, name);
    this.applied = name;
    this.current$.next(filter);
  }

  private clear(): void {
    this.requested = undefined;
    this.applied = undefined;
    setEffect(this.call?.camera.state.mediaStream, null);
    this.current$.next(undefined);
  }
}
