/*
 * Shows one participant as a small tile above the rest of the call, in a layer that fills the
 * space in which the tile may be dragged. The layer is drawn first and measured, the tile's size
 * follows from that measure and from the shape of the video, and only then does the draggable tile
 * appear. Dragging and settling in a corner are left to the draggable view, while a press is
 * passed to the handler. When no picture shows, a plain fallback takes its place, with a
 * crossed-out camera if the camera is off.
 */
import { useMemo } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type CallParticipant, hasVideo } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useI18n } from '../../providers/i18n/I18nContext';
import { VideoSlash } from '../../providers/icons/icons';
import { ComponentTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { useTheme } from '../../providers/theme/ThemeContext';
import type { ParticipantVideoFallbackProps } from '../participant/ParticipantVideoFallback';
import {
  ParticipantView as DefaultTile,
  type ParticipantViewProps,
  type TileOptions,
} from '../participant/ParticipantView';
import { CENTRED, COVER, square, useMeasuredSize } from '../shared/layout';
import type { Piece } from '../shared/piece';
import { DraggableFloatingView } from './DraggableFloatingView';
import { FloatingViewAlignment } from './snapping';
import { useFloatingVideoDimensions } from './useFloatingVideoDimensions';

/**
 * Turns the public names into the enum used for snapping. The type of the `alignment` prop comes
 * from these keys, so a name added here is also accepted there.
 */
const CORNERS = {
  'top-left': FloatingViewAlignment.topLeft,
  'top-right': FloatingViewAlignment.topRight,
  'bottom-left': FloatingViewAlignment.bottomLeft,
  'bottom-right': FloatingViewAlignment.bottomRight,
};

export interface FloatingParticipantViewProps
  extends TileOptions,
    Pick<ParticipantViewProps, 'objectFit' | 'videoZOrder'> {
  /** The corner in which the tile starts. */
  alignment?: keyof typeof CORNERS;
  /** Styles the layer in which the tile can be moved. */
  draggableContainerStyle?: StyleProp<ViewStyle>;
  /**
   * With a handler the tile is a button with a spoken name. Without one it cannot take the focus,
   * and a press does nothing.
   */
  onPressHandler?: () => void;
  /** Without one nothing is drawn. */
  participant?: CallParticipant;
  /**
   * Only undefined brings the default tile. With null the draggable frame stays, but is empty.
   */
  ParticipantView?: Piece<ParticipantViewProps>;
  /**
   * Can replace the computed width, height and radius, but yields to the theme's slot.
   */
  participantViewStyle?: StyleProp<ViewStyle>;
}

/** A small tile without a label, which floats over the others and can be dragged into any corner. */
export function FloatingParticipantView({
  alignment = 'top-right',
  draggableContainerStyle,
  onPressHandler,
  participant,
  ParticipantVideoFallback = DefaultLocalParticipantViewVideoFallback,
  ParticipantView = DefaultTile,
  participantViewStyle,
  videoZOrder = 1,
  ...tile
}: FloatingParticipantViewProps) {
  const styles = useStyles();
  const { t } = useI18n();
  const [container, onLayout] = useMeasuredSize();
  // Before the layer is measured both are 0, which keeps the tile from being drawn. In a layer of
  // 390 by 700 a video of unknown shape gives 89.7 by 119.6.
  const { width = 0, height = 0 } = useFloatingVideoDimensions(container, participant, 'videoTrack') ?? {};
  // Kept between renders, so the tile gets the same style object until its size or one of the
  // styles changes.
  const tileStyle = useMemo(() => {
    const shape = { width, height, borderRadius: width / 10 };
    // A browser makes a shadow only of the values that stand in one record.
    return StyleSheet.flatten([styles.tile, shape, participantViewStyle, styles.tileSlot]);
  }, [height, participantViewStyle, styles, width]);

  // Comes after the hooks, so that a participant may come and go without changing their number.
  if (!participant) return null;
  // Must be drawn even while the tile is not, since its `onLayout` brings the size for which the
  // tile waits.
  return (
    <View
      onLayout={onLayout}
      style={[styles.layer, draggableContainerStyle, styles.layerSlot]}
      testID={ComponentTestIds.LOCAL_PARTICIPANT}
    >
      {container && width > 0 && (
        <DraggableFloatingView
          containerHeight={container.height}
          containerWidth={container.width}
          initialAlignment={CORNERS[alignment]}
        >
          <Pressable
            {...(onPressHandler
              ? { 'aria-label': t('Swap pictures'), role: 'button' }
              : { focusable: false })}
            onPress={() => onPressHandler?.()}
          >
            {ParticipantView && (
              <ParticipantView
                {...tile}
                participant={participant}
                ParticipantLabel={null}
                ParticipantVideoFallback={ParticipantVideoFallback}
                style={tileStyle}
                trackType="videoTrack"
                videoZOrder={videoZOrder}
              />
            )}
          </Pressable>
        </DraggableFloatingView>
      )}
    </View>
  );
}

/**
 * The camera's state is read for other people too, because a hook cannot depend on whose tile this
 * is.
 */
function DefaultLocalParticipantViewVideoFallback({ participant }: ParticipantVideoFallbackProps) {
  const { colors, defaults } = useTheme().theme;
  const styles = useStyles();
  const { useCameraState } = useCallStateHooks();
  // The own one counts as on while it starts, as it does on its button.
  const { optimisticIsMute: isOwnOff } = useCameraState();
  // For others the published video decides, not whether a picture has arrived, so a stream without
  // its first frame gets the plain background and no icon.
  const isCameraOff = participant.isLocalParticipant ? isOwnOff : !hasVideo(participant);
  return (
    <View style={styles.fallback}>
      {/* It also stands behind a picture that is about to come, whose camera is on. */}
      {isCameraOff && (
        <View style={styles.fallbackIcon}>
          <VideoSlash color={colors.iconPrimary} size={defaults.iconSize} />
        </View>
      )}
    </View>
  );
}

/**
 * The theme's slots for layer and tile are separate entries, so that the styles from the props fit
 * between the defaults and the theme. The layer lets touches through to what lies beneath, except
 * on the tile. The tile's margin lies inside the dragged frame, which is why a tile in a corner
 * keeps its distance from both edges.
 */
const useStyles = createStyles(({ colors, floatingParticipantsView: slot, variants }) => ({
  layer: { flex: 1, pointerEvents: 'box-none', zIndex: Z_INDEX.IN_MIDDLE },
  layerSlot: slot.container,
  tile: {
    backgroundColor: colors.sheetSecondary,
    elevation: 4,
    marginHorizontal: variants.spacingSizes.md,
    marginVertical: variants.spacingSizes.md,
    shadowOffset: { width: 0, height: 2 },
    shadowOpacity: 0.23,
    shadowRadius: 2.62,
  },
  tileSlot: { shadowColor: colors.sheetPrimary, ...slot.participantViewContainer },
  fallback: { ...COVER, ...CENTRED, backgroundColor: colors.sheetSecondary, ...slot.videoFallback },
  fallbackIcon: { ...CENTRED, ...square(variants.iconSizes.md) },
}));
