/*
 * Draws the cells of the photo grid and lets a tap attach or detach what they show. Photos and
 * videos share one tile, which keeps no selection of its own: its mark is the asset's place among
 * the composer's attachments. A tap changes the composer, and the composer's new state comes back
 * as a new place that redraws the mark. The entry for a limited library has the same size but
 * stays outside this circle.
 */
import { memo, type PropsWithChildren, useCallback, useEffect, useRef } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { LocalAttachment, PickedFile } from '../../../clients/chat';
import { asToggle, showAlert } from '../../../platform';
import { Thumbnail } from '../../composer/Thumbnail';
import { VideoAttachmentMetadataPill } from '../../composer/uploads/VideoAttachmentUploadPreview';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { iOS14RefreshGallerySelection } from '../../root/native/NativeHandlers';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { BadgeNotification } from '../../ui/badges/BadgeNotification';
import { centred, round, square } from '../../ui/shapes';
import { useWindowContentWidth } from '../../ui/useWindowContentWidth';
import { isIosLimited, type PickerEntry } from './PhotoPager';

const TILE_MARGIN = 1;

/** The side of a tile with its margins. */
export const useCellSide = () =>
  useWindowContentWidth() / useAttachmentPickerContext().numberOfAttachmentPickerImageColumns;

/**
 * The margin lies on both sides of a tile, so it is taken off twice: a content width of 390 with 3
 * columns gives cells of 130 and tiles of 128.
 */
const useTileSide = () => useCellSide() - 2 * TILE_MARGIN;

export interface ImageOverlaySelectedComponentProps {
  /** The place among the composer's attachments, or -1. */
  index: number;
}

/**
 * The place counts from 0 and the badge from 1, so the first attachment shows 1. Both marks share
 * their size and margin, so the corner stays put when the selection changes.
 */
export function ImageOverlaySelectedComponent({ index }: ImageOverlaySelectedComponentProps) {
  const styles = useStyles();
  if (index < 0) return <View style={styles.emptyMark} />;
  return (
    <View style={styles.filledMark}>
      <BadgeNotification count={index + 1} size="sm" type="primary" />
    </View>
  );
}

ImageOverlaySelectedComponent.displayName =
  'ImageOverlaySelectedComponent{attachmentPicker{imageOverlaySelectedComponent}}';

/** A compressed photo keeps the asset as its preview only, and one that travels as a file has no preview. */
const placeOf = (uri: string, attachments: LocalAttachment[]) =>
  attachments.findIndex(
    ({ localMetadata }) => localMetadata.previewUri === uri || localMetadata.file.uri === uri,
  );

/** Its caller redraws when the asset's place changes, and not with every upload's state. */
function useSelection(asset: PickedFile) {
  const { t } = useTranslationContext();
  const { attachmentManager: manager } = useMessageComposer();
  const { uploadNewFile } = useMessageInputContext();
  // Remade only for another address, so a plain redraw does not hand the store a new selector.
  const select = useCallback(
    ({ attachments }: { attachments: LocalAttachment[] }) => ({ index: placeOf(asset.uri, attachments) }),
    [asset.uri],
  );
  const { index } = useStateStore(manager.state, select);
  // A photo reaches the composer only once it is compressed, and a second tap meanwhile would add it twice.
  const isAdding = useRef(false);
  // Its upload may outlast its place in the composer, as when the message is sent at once.
  useEffect(() => {
    // Once the asset has a place, `toggle` finds it attached and removes it instead of adding it.
    // The lock has then done its work, even if `uploadNewFile` has not settled.
    if (index >= 0) isAdding.current = false;
  }, [index]);

  async function toggle() {
    // Looked up anew at each tap, because the `index` of the last render may lag behind the
    // manager. Without a match the place is -1, which reads `undefined` from the array, and the
    // tap counts as an addition.
    const attached = manager.attachments[placeOf(asset.uri, manager.attachments)];
    if (attached) {
      // Comes before the check for free slots, so a full composer can still give up a file.
      manager.removeAttachments([attached.localMetadata.id]);
    } else if (manager.availableUploadSlots === 0) {
      showAlert(t('attachmentPicker.maxFiles.error', 'Maximum number of files reached'));
    } else if (!isAdding.current) {
      // A ref changes at once, before the `await`, so a quick second tap already finds it set.
      // State would show the change only after the next render.
      isAdding.current = true;
      await uploadNewFile(asset);
      isAdding.current = false;
    }
  }
  return { index, toggle };
}

interface AssetProps {
  asset: PickedFile;
}

/**
 * A video is drawn from its `thumb_url`, a photo from its own address. The mark comes from the
 * components context, so an app's replacement gets the same `index`.
 */
function Tile({ asset, children, kind }: PropsWithChildren<AssetProps & { kind: 'image' | 'video' }>) {
  const styles = useStyles();
  const side = useTileSide();
  const { ImageOverlaySelectedComponent: Mark } = useComponentsContext();
  const { index, toggle } = useSelection(asset);
  // An unattached photo asks for `attachmentPicker.image.select.accessibilityLabel`, and from
  // place 0 on the key says `deselect`. Without a label the button gets neither a role nor a
  // toggle state.
  const label = useA11yLabel(
    `attachmentPicker.${kind}.${index < 0 ? 'select' : 'deselect'}.accessibilityLabel`,
  );
  // Length and number lie over the button: inside it, its name would hide them from a screen reader.
  return (
    <View style={[square(side), styles.tile]} testID="attachment-picker-item">
      <Pressable
        {...(label && { accessible: true, 'aria-label': label, role: 'button', ...asToggle(index >= 0) })}
        onPress={toggle}
        style={StyleSheet.absoluteFill}
      >
        <Thumbnail
          side={side}
          style={StyleSheet.absoluteFill}
          uri={kind === 'video' ? asset.thumb_url : asset.uri}
        />
      </Pressable>
      {children}
      <View style={styles.overlay}>
        <Mark index={index} />
      </View>
    </View>
  );
}

/**
 * Redraws for a new asset object or when a hook inside it reports a change. The pager hands back
 * the same objects when a reloaded first page is unchanged, which spares these tiles.
 */
const AttachmentImage = memo(({ asset }: AssetProps) => <Tile asset={asset} kind="image" />);

const AttachmentVideo = memo(({ asset }: AssetProps) => (
  <Tile asset={asset} kind="video">
    <VideoAttachmentMetadataPill duration={asset.duration} format="timer" />
  </Tile>
));

/**
 * Leads to a wider choice of photos and selects nothing, so it has no mark. `PhotoPager` puts its
 * entry before the first page's assets when the library is limited.
 */
function AttachmentIosLimited() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { Plus } = useComponentsContext().icons;
  return (
    <Pressable
      onPress={iOS14RefreshGallerySelection}
      role="button"
      style={[square(useTileSide()), styles.addMore]}
    >
      <Plus height={20} stroke={useTheme().theme.semantics.textTertiary} strokeWidth={1.5} width={20} />
      <Text style={styles.addMoreText}>{t('attachmentPicker.photoLibrary.addMore.label', 'Add more')}</Text>
    </Pressable>
  );
}

/**
 * The limited entry must be ruled out first: it has only a `uri`, and reading its `type` as text
 * would throw. A type such as `video/mp4` then gets the video tile, and whatever does not contain
 * `video` is drawn as an image.
 */
export function renderAttachmentPickerItem({ item }: { item: PickerEntry }) {
  if (isIosLimited(item)) return <AttachmentIosLimited />;
  return item.type.includes('video') ? <AttachmentVideo asset={item} /> : <AttachmentImage asset={item} />;
}

/**
 * The overlay lies over the button, so `pointerEvents: 'none'` is what lets a tap through to it.
 * `check` is spread into both marks, so one override keeps them alike.
 */
const useStyles = createStyles(({ attachmentPicker, semantics }) => {
  const mark = { ...round, ...square(24), margin: primitives.spacingXs };
  const { check } = attachmentPicker.imageOverlaySelectedComponent;
  const tile = { backgroundColor: semantics.backgroundCoreSurfaceCard, margin: TILE_MARGIN };
  return {
    addMore: { ...tile, ...centred, gap: primitives.spacingXs },
    addMoreText: {
      color: semantics.textTertiary,
      fontSize: primitives.typographyFontSizeSm,
      fontWeight: primitives.typographyFontWeightSemiBold,
      textAlign: 'center',
    },
    emptyMark: { ...mark, borderColor: semantics.borderCoreOnAccent, borderWidth: 2, ...check },
    filledMark: { ...mark, backgroundColor: semantics.badgeBgPrimary, ...check },
    overlay: { alignItems: 'flex-end', flex: 1, pointerEvents: 'none', ...attachmentPicker.imageOverlay },
    tile: { ...tile, ...attachmentPicker.image },
  };
});
