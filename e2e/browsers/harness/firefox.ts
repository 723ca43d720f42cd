import { findFirefox } from '../../../testing/otherBrowsers.mjs';
import { openPuppet } from './puppet';

const FINE_AND_HOVERING = 6;

const PREFERENCES = {
  // Without a screen Firefox believes that it has no mouse.
  'ui.primaryPointerCapabilities': FINE_AND_HOVERING,
  'ui.allPointerCapabilities': FINE_AND_HOVERING,
  'network.proxy.type': 0,
  // A made-up loudspeaker: on a machine without one, playing a sound fails.
  'media.cubeb.force_mock_context': true,
  // A made-up camera and microphone, given without asking, and calls over loopback.
  'media.navigator.streams.fake': true,
  'media.navigator.permission.disabled': true,
  'media.peerconnection.ice.loopback': true,
  'media.peerconnection.ice.relay_only': true,
  'media.peerconnection.ice.obfuscate_host_addresses': false,
};

export const openFirefox = (profile?: string) =>
  openPuppet({
    browser: 'firefox',
    executablePath: findFirefox(),
    userDataDir: profile,
    extraPrefsFirefox: PREFERENCES,
  });
