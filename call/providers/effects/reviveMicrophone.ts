import type { Call } from '../../../clients/call';
import { appState } from '../../../platform';

/**
 * An iPhone takes the microphone away for a phone call or Siri, and gives it back deaf, whatever its track says. Opening
 * it anew helps: once the track or the app is back, or when the user switches it off and on. Gives the undo.
 */
export function reviveMicrophone({ microphone }: Call): () => void {
  const { state } = microphone;
  let taken: MediaStream | undefined;

  function revive() {
    if (!taken || taken !== state.mediaStream || !appState.isActive()) return;
    taken = undefined;
    microphone.select(state.values.selectedDevice).catch(() => {});
  }

  const opening = state.mediaStream$.subscribe((stream) => {
    const [track] = stream?.getAudioTracks() ?? [];
    track?.addEventListener('mute', () => {
      taken = stream;
    });
    track?.addEventListener('unmute', revive);
  });
  const switching = state.optimisticIsMute$.subscribe((isMute) => isMute || revive());
  const stopListening = appState.onActive(revive);
  return () => {
    opening.unsubscribe();
    switching.unsubscribe();
    stopListening();
  };
}
