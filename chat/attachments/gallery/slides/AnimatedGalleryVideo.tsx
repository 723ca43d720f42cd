import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { NativeHandlers } from '../../../root/native/NativeHandlers';
import { Button } from '../../../ui/button/Button';
import { canShare, useShareAsset } from '../useShareAsset';
import {
  EmptySlide,
  Slide,
  SlideNotice,
  type SlideProps,
  SlideSpinner,
  TrueToSize,
  useIsWithin,
} from './Slide';
import { useVideoSlide } from './useVideoSlide';

const PLAYER_WITHIN = 1;

export interface AnimatedGalleryVideoProps extends SlideProps {
  /** The asset's id, which names its player. */
  attachmentId: string;
}

function Unplayable() {
  const { t } = useTranslationContext();
  const { savingInProgress, share } = useShareAsset();
  return (
    <SlideNotice text={t('imageGallery.video.unavailable.text', "This video can't be shown here.")}>
      {canShare() && (
        <Button
          disabled={savingInProgress}
          label={t('imageGallery.video.save.label', 'Save video')}
          onPress={share}
          style={styles.save}
          testID="save-video-button"
          type="solid"
          variant="primary"
        />
      )}
    </SlideNotice>
  );
}

function PlayingVideo({ attachmentId, index, photo }: AnimatedGalleryVideoProps) {
  const { hasFailed, isWaiting, video } = useVideoSlide(attachmentId, photo, index);
  const { Video } = NativeHandlers;
  if (!Video) return null;
  return (
    <>
      {/* It stays when it has failed: its player would be released while it is still bound. */}
      <Video {...video} style={[StyleSheet.absoluteFill, hasFailed && styles.hidden]} />
      {hasFailed ? <Unplayable /> : isWaiting && <SlideSpinner />}
    </>
  );
}

/** A video's slide in the full-screen gallery. */
export const AnimatedGalleryVideo = memo(function AnimatedGalleryVideo(props: AnimatedGalleryVideoProps) {
  if (!useIsWithin(PLAYER_WITHIN, props.index))
    return <EmptySlide accessibilityLabel="Image Gallery Video Placeholder" style={props.style} />;
  return (
    <Slide {...props} accessibilityLabel="Image Gallery Video">
      {/* A phone cannot make a surface as large as the slide's layout. */}
      <TrueToSize>
        {/* Another address gets another native player, which must be bound anew. */}
        <PlayingVideo {...props} key={props.photo.uri} />
      </TrueToSize>
    </Slide>
  );
});

AnimatedGalleryVideo.displayName = 'AnimatedGalleryVideo';

const styles = StyleSheet.create({ hidden: { opacity: 0 }, save: { width: 'auto' } });
