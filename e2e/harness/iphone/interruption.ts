/** In the page, during a call: after a phone call or Siri an iPhone's microphone stays deaf, and voices stay paused. */
export function interruptCall() {
  for (const track of window.callWatch.tracks) {
    track.enabled = false;
    // Whatever the app sets, and reads, from now on.
    Object.defineProperty(track, 'enabled', { value: true, writable: true });
    track.dispatchEvent(new Event('mute'));
  }
  for (const voice of document.querySelectorAll('audio')) voice.pause();
}
