import { type PropsWithChildren, useMemo } from 'react';
import { PortalProvider } from '../platform';
import { AccessibilityProvider, type AccessibilitySettings } from './root/accessibility/AccessibilityContext';
import { ScreenReaderProvider } from './root/accessibility/ScreenReaderContext';
import { OverlayContext } from './root/contexts/OverlayContext';
import type { Draveli18n } from './root/i18n/Draveli18n';
import { DEFAULT_USER_LANGUAGE, TranslationProvider } from './root/i18n/TranslationContext';
import { useDraveli18n } from './root/i18n/useDraveli18n';
import { type OverlaySettings, useOverlayState } from './root/useOverlayState';
import { ThemeProvider } from './theme/ThemeContext';

export interface OverlayProviderProps extends PropsWithChildren {
  /** Without it, accessibility is off. */
  accessibility?: AccessibilitySettings;
  /** The translator; an English one when absent. */
  i18nInstance?: Draveli18n;
  /** The overlay that is open at mount, and the theme overrides. */
  value?: OverlaySettings;
}

/** The kit's outermost provider: translation, accessibility, the open overlay and the theme. */
export function OverlayProvider({ accessibility, children, i18nInstance, value }: OverlayProviderProps) {
  const translators = useDraveli18n(i18nInstance);
  const translation = useMemo(() => ({ ...translators, userLanguage: DEFAULT_USER_LANGUAGE }), [translators]);
  const overlay = useOverlayState(value);

  return (
    <TranslationProvider value={translation}>
      <AccessibilityProvider value={accessibility}>
        <ScreenReaderProvider>
          <OverlayContext value={overlay}>
            <ThemeProvider style={overlay.style}>
              <PortalProvider>{children}</PortalProvider>
            </ThemeProvider>
          </OverlayContext>
        </ScreenReaderProvider>
      </AccessibilityProvider>
    </TranslationProvider>
  );
}
