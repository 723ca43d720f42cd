import { createContext, type PropsWithChildren, use, useEffect, useMemo, useState } from 'react';
import type { ImageSourcePropType } from 'react-native';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import { getVideoFiltersLibIfAvailable } from '../optionalLibraries';
import { type BackgroundFilter, type BlurIntensity, CameraFilters } from './CameraFilters';

export interface BackgroundFilters {
  currentBackgroundFilter?: BackgroundFilter;
  isSupported: boolean;
  applyBackgroundBlurFilter(level: BlurIntensity): Promise<void>;
  /** Blurs the whole picture. */
  applyVideoBlurFilter(level: BlurIntensity): Promise<void>;
  applyBackgroundImageFilter(image: ImageSourcePropType): Promise<void>;
  disableAllFilters(): void;
}

export const BackgroundFiltersContext = createContext<BackgroundFilters | undefined>(undefined);

function requireLibrary() {
  const library = getVideoFiltersLibIfAvailable();
  if (library) return library;
  throw new Error(
    'Install a video filters library to use background filters, and hand it to registerOptionalLibraries as "videoFilters".',
  );
}

/** Offers filters for the own camera in the current call. It fails without the optional filters library. */
export function BackgroundFiltersProvider({ children }: PropsWithChildren) {
  const call = useCall();
  const [filters] = useState(() => new CameraFilters(requireLibrary()));
  const currentBackgroundFilter = useObservable(filters.current$, undefined);
  useEffect(() => call && filters.follow(call), [call, filters]);

  const value = useMemo(
    () => ({
      applyBackgroundBlurFilter: filters.applyBackgroundBlurFilter,
      applyBackgroundImageFilter: filters.applyBackgroundImageFilter,
      applyVideoBlurFilter: filters.applyVideoBlurFilter,
      currentBackgroundFilter,
      disableAllFilters: filters.disableAllFilters,
      isSupported: true,
    }),
    [currentBackgroundFilter, filters],
  );
  return <BackgroundFiltersContext value={value}>{children}</BackgroundFiltersContext>;
}

export function useBackgroundFilters(): BackgroundFilters {
  const filters = use(BackgroundFiltersContext);
  if (!filters) throw new Error('useBackgroundFilters must be used within a BackgroundFiltersProvider');
  requireLibrary();
  return filters;
}
