import { createContext, type PropsWithChildren, type RefObject, use } from 'react';
import { type CallParticipant, videoLoggerSystem } from '../../clients/call';

type Shown = Pick<CallParticipant, 'userId'>;
type VideoTrackType = 'videoTrack' | 'screenShareTrack';

export interface ScreenshotIosContextValue {
  register(participant: Shown, trackType: VideoTrackType, view?: RefObject<unknown> | null): void;
  deregister(participant: Shown, trackType: VideoTrackType): void;
  /** Gives null everywhere but on iOS. */
  take(participant: Shown, trackType: VideoTrackType): Promise<string | null>;
}

/** The views that show a track. It outlives every provider. */
const views = new Map<string, RefObject<unknown>>();

const registry: ScreenshotIosContextValue = {
  register({ userId }, trackType, view) {
    if (view && userId) views.set(`${userId}-${trackType}`, view);
  },
  deregister({ userId }, trackType) {
    if (userId) views.delete(`${userId}-${trackType}`);
  },
  async take() {
    const error = new Error('ScreenshotIosContextProvider is only supported on iOS');
    videoLoggerSystem
      .getLogger('ScreenshotIosContextProvider')
      .error('Error taking participant snapshot:', error);
    return null;
  },
};

const ScreenshotIosContext = createContext<ScreenshotIosContextValue | undefined>(undefined);

export function ScreenshotIosContextProvider({ children }: PropsWithChildren) {
  return <ScreenshotIosContext value={registry}>{children}</ScreenshotIosContext>;
}

export function useScreenshotIosContext(): ScreenshotIosContextValue {
  const value = use(ScreenshotIosContext);
  if (!value) throw new Error('useScreenshotIosContext must be used within a ScreenshotIosContextProvider');
  return value;
}
