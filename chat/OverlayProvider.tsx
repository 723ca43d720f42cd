/*
 * Builds the translator, overlay state, gallery options and host layer id, then hands each down
 * through its own context. The order of nesting matters: the theme takes its overrides from the
 * overlay state, and the gallery and message layers sit inside these providers so that they can
 * read them. A `Chat` further down reads this theme and sets a translation context of its own over
 * this one.
 */
import { type PropsWithChildren, useMemo, useState } from 'react';
import { PageDirection, PortalProvider } from '../platform';
import { RootImageGallery } from './attachments/gallery/galleryPlaces';
import { ImageGalleryProvider } from './attachments/gallery/ImageGalleryContext';
import type { ImageGalleryOptions } from './attachments/gallery/ImageGalleryStateStore';
import { MessageOverlayHostLayer } from './overlay/layer/MessageOverlayHostLayer';
import { OverlayA11yShield } from './overlay/layer/OverlayA11yShield';
import { AccessibilityProvider, type AccessibilitySettings } from './root/accessibility/AccessibilityContext';
import { ScreenReaderProvider } from './root/accessibility/ScreenReaderContext';
import { OverlayContext } from './root/contexts/OverlayContext';
import type { Draveli18n } from './root/i18n/Draveli18n';
import { DEFAULT_USER_LANGUAGE, TranslationProvider } from './root/i18n/TranslationContext';
import { useDraveli18n } from './root/i18n/useDraveli18n';
import { createOverlayHostLayerId, OverlayHostLayerContext } from './root/overlay/hostLayers';
import { type OverlaySettings, useOverlayState } from './root/useOverlayState';
import { ThemeProvider } from './theme/ThemeContext';

/**
 * The gallery options are accepted as flat props beside the provider's own, and gathered into one
 * value below.
 */
export interface OverlayProviderProps extends PropsWithChildren<ImageGalleryOptions> {
  /** Without it, accessibility is off. */
  accessibility?: AccessibilitySettings | null;
  /** The translator; an English one when absent. */
  i18nInstance?: Draveli18n;
  /** The overlay that is open at mount, and the theme overrides. */
  value?: OverlaySettings | null;
}

/** The kit's outermost provider: translation, accessibility, the theme, and the overlays above its children. */
export function OverlayProvider({
  accessibility,
  autoPlayVideo,
  children,
  giphyVersion,
  i18nInstance,
  numberOfImageGalleryGridColumns,
  value,
}: OverlayProviderProps) {
  const translators = useDraveli18n(i18nInstance);
  // No client is known at this level, so the language is the default one; `Chat` replaces it with
  // the user's. Memoized so that readers are not redrawn while the translators stay the same.
  const translation = useMemo(() => ({ ...translators, userLanguage: DEFAULT_USER_LANGUAGE }), [translators]);
  const overlay = useOverlayState(value);
  // Depends on the three options one by one, since the props object is new on each draw.
  const gallery = useMemo(
    () => ({ autoPlayVideo, giphyVersion, numberOfImageGalleryGridColumns }),
    [autoPlayVideo, giphyVersion, numberOfImageGalleryGridColumns],
  );
  // The function is passed uncalled, so React runs it at mount and the id then stays the same for
  // this provider's life. The context and the host layer below must carry the same id to match.
  const [hostLayerId] = useState(createOverlayHostLayerId);

  // Only the children stand inside the shield. The gallery and the message layer are its later
  // siblings, so they are drawn above the screens and are not covered by what the shield does to
  // them.
  return (
    <PageDirection>
      <TranslationProvider value={translation}>
        <AccessibilityProvider value={accessibility}>
          <ScreenReaderProvider>
            <OverlayContext value={overlay}>
              <ImageGalleryProvider value={gallery}>
                <ThemeProvider style={overlay.style}>
                  <PortalProvider>
                    <OverlayHostLayerContext value={hostLayerId}>
                      <OverlayA11yShield>{children}</OverlayA11yShield>
                      <RootImageGallery />
                      <MessageOverlayHostLayer hostLayerId={hostLayerId} />
                    </OverlayHostLayerContext>
                  </PortalProvider>
                </ThemeProvider>
              </ImageGalleryProvider>
            </OverlayContext>
          </ScreenReaderProvider>
        </AccessibilityProvider>
      </TranslationProvider>
    </PageDirection>
  );
}
