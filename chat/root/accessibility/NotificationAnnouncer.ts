/*
 * Compares the settled health of the connection with the one it saw before and speaks when the two
 * differ, naming the cause of a loss by the sign-in and network state.
 */
import { useEffect, useRef } from 'react';
import {
  useIsSignedOut,
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
} from '../connection/connectionState';
import { useTranslationContext } from '../i18n/TranslationContext';
import { useAccessibilityAnnouncer } from './AccessibilityAnnouncer';
import { useAccessibilityContext } from './AccessibilityContext';

/** Speaks when the connection is lost and when it is back. It draws nothing. */
export function NotificationAnnouncer() {
  const { announceConnectionState, enabled } = useAccessibilityContext();
  const announce = useAccessibilityAnnouncer();
  const { t } = useTranslationContext();
  const isHealthy = useSettledWSConnectionHealth();
  const isSignedOut = useIsSignedOut();
  const isOffline = useNetworkConnectionState()?.isOnline === false;
  const remembered = useRef<boolean>(undefined);

  useEffect(() => {
    if (!enabled || !announceConnectionState) return;
    // The first run merely sets the baseline, so mounting is silent. While switched off nothing is
    // remembered, so a difference found after switching on again is spoken.
    const wasHealthy = remembered.current ?? isHealthy;
    remembered.current = isHealthy;
    // Also ends the runs that a network or sign-in change alone brings about, so one loss is not
    // spoken again under another cause.
    if (wasHealthy === isHealthy) return;

    if (isHealthy) announce(t('a11y.connection.connected.accessibilityLabel', 'Connected'));
    else if (isSignedOut) announce(t('common.signedOut.text', 'You are signed out'), 'assertive');
    else if (isOffline) announce(t('a11y.connection.offline.accessibilityLabel', 'Offline'), 'assertive');
    else announce(t('a11y.connection.reconnecting.accessibilityLabel', 'Reconnecting'), 'assertive');
  }, [announce, announceConnectionState, enabled, isHealthy, isOffline, isSignedOut, t]);

  return null;
}
