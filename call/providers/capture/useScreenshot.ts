import { type CallParticipant, type VideoTrackKind, videoLoggerSystem } from '../../../clients/call';
import { CallKitNativeModule } from '../CallKitNativeModule';
import { useScreenshotIosContext } from '../ScreenshotIosContext';

async function takeScreenshot(
  participant: Pick<CallParticipant, 'screenShareStream' | 'videoStream'>,
  trackType: VideoTrackKind,
): Promise<string | null> {
  const stream = trackType === 'screenShareTrack' ? participant.screenShareStream : participant.videoStream;
  if (!stream) return null;
  try {
    return await CallKitNativeModule.takeScreenshot(stream);
  } catch (error) {
    videoLoggerSystem.getLogger('useScreenshot').error('Error taking screenshot', error);
    return null;
  }
}

/** `takeScreenshot` gives the address of a still of someone's camera or shared screen, or null when there is none. */
export function useScreenshot() {
  // Only iOS takes its pictures from there, but a caller outside the root provider is a mistake everywhere.
  useScreenshotIosContext();
  return { takeScreenshot };
}
