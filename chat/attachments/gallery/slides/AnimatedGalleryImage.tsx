import { memo, useCallback, useDeferredValue, useState } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { makeImageCompatibleUrl } from '../../../../clients/chat';
import { useChatConfigContext } from '../../../root/contexts/ChatConfigContext';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { useNetworkReturn } from '../../../root/state-hooks/useNetworkReturn';
import { useIsSvg } from '../../../root/view-hooks/useIsSvg';
import { getResizedImageUrl } from '../../../ui/image/getResizedImageUrl';
import { SvgAwareImage } from '../../../ui/image/SvgAwareImage';
import { GalleryImage } from '../../media/GalleryImage';
import { fittedHeight } from '../geometry';
import { useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState } from '../ImageGalleryStateStore';
import {
  EmptySlide,
  Slide,
  SlideNotice,
  type SlideProps,
  SlideSpinner,
  TrueToSize,
  useIsWithin,
} from './Slide';

const DRAWN_WITHIN = 3;

const selectClient = ({ channel }: ImageGalleryState) => ({ client: channel?.getClient() });

export interface AnimatedGalleryImageProps extends SlideProps {
  screenWidth: number;
}

/** A tile shows the middle of its picture. Fitted into the picture's own box, that lies where it will stay. */
function StandIn({ photo, screenHeight, screenWidth, uri }: AnimatedGalleryImageProps & { uri: string }) {
  const { original_height, original_width } = photo;
  const window = { height: screenHeight, width: screenWidth };
  const height = fittedHeight({ height: original_height, width: original_width }, window);
  const width = original_height && original_width ? (height * original_width) / original_height : screenWidth;
  return (
    <View aria-hidden style={{ height, width }}>
      <GalleryImage resizeMode="contain" uri={uri} />
    </View>
  );
}

function Picture(props: AnimatedGalleryImageProps) {
  const { thumb_url, uri: url } = props.photo;
  const { t } = useTranslationContext();
  const { resizableCDNHosts } = useChatConfigContext();
  // Not the gallery's own size, which a phone learns a frame late: each picture would be fetched twice.
  const { height, width } = useWindowDimensions();
  const uri = makeImageCompatibleUrl(getResizedImageUrl({ height, resizableCDNHosts, url, width }));
  const isSvg = useIsSvg(uri);
  const [loadedUri, setLoadedUri] = useState<string>();
  const [failedUri, setFailedUri] = useState<string>();
  const hasFailed = failedUri === uri;
  const tryAgain = useCallback(() => setFailedUri(undefined), []);
  // The gallery stands outside the chat root.
  useNetworkReturn(useImageGalleryState(selectClient).client, hasFailed, tryAgain);
  // After the window's size has changed, the copy for the old one stands in.
  const standIn = loadedUri ?? thumb_url;
  const picture = {
    onError: () => setFailedUri(uri),
    onLoad: () => setLoadedUri(uri),
    source: { uri },
    style: StyleSheet.absoluteFill,
  };

  function untilLoaded() {
    if (standIn) return <StandIn {...props} uri={standIn} />;
    if (!hasFailed) return <SlideSpinner />;
    return <SlideNotice text={t('imageGallery.image.unavailable.text', "This picture can't be shown.")} />;
  }

  function large() {
    // Mounted anew, it is fetched again.
    if (hasFailed) return null;
    if (!isSvg) return <Image {...picture} fadeDuration={0} resizeMode="contain" />;
    return (
      <TrueToSize>
        <SvgAwareImage {...picture} />
      </TrueToSize>
    );
  }

  return (
    <>
      {loadedUri !== uri && <TrueToSize>{untilLoaded()}</TrueToSize>}
      {large()}
    </>
  );
}

/** A picture's slide in the full-screen gallery. */
export const AnimatedGalleryImage = memo(function AnimatedGalleryImage(props: AnimatedGalleryImageProps) {
  // It changes far outside the window, and must not hold up the last frame of a page turn.
  const isDrawn = useDeferredValue(useIsWithin(DRAWN_WITHIN, props.index));
  if (!isDrawn) return <EmptySlide style={props.style} />;
  return (
    <Slide {...props}>
      <Picture {...props} />
    </Slide>
  );
});

AnimatedGalleryImage.displayName = 'AnimatedGalleryImage';
