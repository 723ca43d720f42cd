import type { ImageSourcePropType } from 'react-native';

export interface RellixLib {
  isSetup: boolean;
  isOngoingCallsEnabled: boolean;
  /** Takes the app's push configuration, which the two flags then show. */
  setup?(options: { enableOngoingCalls: boolean }): void;
  acquireBackgroundTask(tag: string): Promise<unknown>;
  releaseBackgroundTask(tag: string): Promise<unknown>;
}

export interface NoiseCancellation {
  isEnabled(): Promise<boolean>;
  enable(): Promise<unknown>;
  disable(): Promise<unknown>;
}

export interface ScreenShareAudioMixer {
  startScreenShareAudioMixing(): Promise<unknown>;
  stopScreenShareAudioMixing(): Promise<unknown>;
}

/** Makes filters known to the media library, whose camera tracks then take them by name. */
export interface VideoFiltersLib {
  registerBackgroundBlurVideoFilters(): Promise<unknown>;
  registerBlurVideoFilters(): Promise<unknown>;
  registerVirtualBackgroundFilter(source: ImageSourcePropType): Promise<unknown>;
  unregisterAllFilters?(): Promise<unknown>;
}

export interface OptionalLibraries {
  noiseCancellation?: NoiseCancellation;
  rellix?: RellixLib;
  screenShareAudioMixer?: ScreenShareAudioMixer;
  videoFilters?: VideoFiltersLib;
}

let libraries: OptionalLibraries = {};

/** Hands the kit the libraries that an app has installed beside it, before the first call. Returns the undo. */
export function registerOptionalLibraries(given: OptionalLibraries): () => void {
  const before = libraries;
  libraries = { ...before, ...given };
  return () => {
    libraries = before;
  };
}

export const getRellixLibIfAvailable = () => libraries.rellix;

export const getVideoFiltersLibIfAvailable = () => libraries.videoFilters;

export const NoiseCancellationWrapper = {
  getInstance(): NoiseCancellation {
    if (!libraries.noiseCancellation) throw new Error('No library for noise cancellation is registered.');
    return libraries.noiseCancellation;
  },
};

/** Without a mixer nothing is lost: the client sends a screen's sound on a track of its own. */
export const screenShareAudioMixingManager: ScreenShareAudioMixer = {
  startScreenShareAudioMixing: async () => libraries.screenShareAudioMixer?.startScreenShareAudioMixing(),
  stopScreenShareAudioMixing: async () => libraries.screenShareAudioMixer?.stopScreenShareAudioMixing(),
};
