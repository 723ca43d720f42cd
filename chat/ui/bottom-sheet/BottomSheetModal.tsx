/*
 * Draws a sheet in a modal of its own: a dimmed backdrop, and over it a panel with a handle and
 * the caller's content. State, motion and the drag come from `useBottomSheet`; the views here only
 * follow the shared translation. There are two ways to close. `context.close` slides the panel out
 * and then tells the owner, while `requestClose` tells the owner at once. The inner component
 * exists only while `visible` is on, so each opening starts afresh below the edge.
 */
import type { PropsWithChildren } from 'react';
import { type AccessibilityProps, type ModalProps, Pressable, StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { css, useAnimatedStyle } from 'react-native-reanimated';
import { Modal, useFocusBackAfterAlert } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnnounceOnShow } from '../../root/accessibility/useAnnounceOnShow';
import { useResolvedModalAccessibilityProps } from '../../root/accessibility/useResolvedModalAccessibilityProps';
import { BottomSheetProvider } from '../../root/contexts/BottomSheetContext';
import { createStyles } from '../../theme/createStyles';
import { BOTTOM_SHEET_HANDLE_COLOR } from '../../theme/tokens/fixedColors';
import { primitives } from '../../theme/tokens/primitives';
import { useHorizontalInsets } from '../useHorizontalInsets';
import {
  BOTTOM_SHEET_HANDLE_HEIGHT,
  BOTTOM_SHEET_HANDLE_MARGIN_VERTICAL,
  BOTTOM_SHEET_MAX_WIDTH,
  getBackdropOpacity,
} from './geometry';
import { type BottomSheetOptions, useBottomSheet } from './useBottomSheet';
import type { SheetMotion } from './useSheetMotion';

/**
 * Longer than the panel's slide of 250 ms, so the announcement does not fall into it.
 */
const ANNOUNCE_DELAY_MS = 800;
/**
 * On iOS, React Native's modal keeps to portrait unless it is given a list.
 */
const ORIENTATIONS: ModalProps['supportedOrientations'] = [
  'portrait',
  'portrait-upside-down',
  'landscape',
  'landscape-left',
  'landscape-right',
];

/**
 * All props but the label key and the children are handed on to `useBottomSheet`, which picks its
 * own options from them.
 */
export interface BottomSheetModalProps extends PropsWithChildren<BottomSheetOptions> {
  /** The translation key of the name under which a screen reader knows the sheet. */
  accessibilityLabelKey?: string;
  /** Turning it off removes the sheet at once; for the closing slide, the content calls `close`. */
  visible: boolean;
}

/**
 * Takes two callbacks because they close differently: an accessibility action asks the owner at
 * once, a press slides the panel out first.
 */
function Handle({ onClose, onPress }: { onClose: () => void; onPress: () => void }) {
  const styles = useStyles();
  const label = useA11yLabel('common.close.accessibilityLabel');
  const asButton: AccessibilityProps = {
    accessibilityActions: [{ label, name: 'activate' }],
    accessibilityLabel: label,
    accessible: true,
    onAccessibilityAction: onClose,
    onAccessibilityTap: onClose,
    role: 'button',
  };
  // A browser knows no accessibility actions: its screen readers and its keyboard send a press.
  if (label) return <Pressable {...asButton} onPress={onPress} style={styles.handle} />;
  // Without a label there is no button, since it would have no name to be read out; the bar is
  // still drawn and can be dragged.
  return <View style={styles.handle} />;
}

/**
 * Two layers: the lower one dims and lets touches through, the upper one is invisible and takes
 * the press. The press area is kept out of the tab order and from screen readers, for whom the
 * handle is the way to close.
 */
function Backdrop({ onPress, sheet }: { onPress: () => void; sheet: SheetMotion }) {
  const styles = useStyles();
  const { baseHeight, maxHeight, translateY } = sheet;
  // With a panel of 788 and a base of 422, a translation of 788 gives 0, 577 gives 211 / 422 =
  // 0.5, and 366, the base snap point, gives 1. Raising the sheet further keeps it at 1.
  const dimming = useAnimatedStyle(() => ({
    opacity: getBackdropOpacity({ baseHeight: baseHeight.get(), maxHeight, translateY: translateY.get() }),
  }));
  return (
    <>
      <Animated.View style={[styles.backdrop, dimming]} />
      <Pressable
        accessible={false}
        onPress={onPress}
        style={styles.pressArea}
        tabIndex={-1}
        testID="bottom-sheet-backdrop"
      />
    </>
  );
}

function BottomSheetModalInner({
  accessibilityLabelKey = 'uiComponents.bottomSheetModal.accessibilityLabel',
  children,
  ...options
}: BottomSheetModalProps) {
  const styles = useStyles();
  const horizontalInsets = useHorizontalInsets();
  const modalAccessibility = useResolvedModalAccessibilityProps();
  const { bottomInset, context, drag, hasContent, measureContent, requestClose, sheet } =
    useBottomSheet(options);
  const { maxHeight, translateY } = sheet;
  // Drops the press event. Passed straight to `onPress`, `close` would take the event for its
  // callback and try to call it.
  const slideShut = () => context.close();
  // The wrapper is always `maxHeight` high and stands at the window's bottom, so moving it down by
  // that much hides it whole.
  const position = useAnimatedStyle(() => ({ transform: [{ translateY: translateY.get() }] }));

  useFocusBackAfterAlert();
  const name = useA11yLabel(accessibilityLabelKey);
  const opened = useA11yLabel('uiComponents.bottomSheetModal.opened.accessibilityLabel');
  // The first argument can be constant, because this component is mounted only while the sheet is
  // shown.
  useAnnounceOnShow(true, opened, { delayMs: ANNOUNCE_DELAY_MS, priority: 'polite' });

  // The bottom inset is padding inside the measured view, so it counts towards the height of the
  // sheet: content of 100 over an inset of 16 is measured as 116.
  const content = options.enableDynamicSizing ? (
    <View onLayout={measureContent} style={[styles.measured, { paddingBottom: bottomInset }]}>
      {children}
    </View>
  ) : (
    children
  );

  // The gesture root sits inside the modal because Android puts a modal in a separate window,
  // which a root outside does not reach. The back button and Escape go to `requestClose`, without
  // a slide.
  return (
    <Modal
      aria-label={name}
      navigationBarTranslucent
      onRequestClose={requestClose}
      statusBarTranslucent
      supportedOrientations={ORIENTATIONS}
      transparent
    >
      <GestureHandlerRootView style={styles.fill}>
        <View style={styles.overlay}>
          <Backdrop onPress={slideShut} sheet={sheet} />
          <Animated.View
            {...modalAccessibility}
            onAccessibilityEscape={requestClose}
            style={[styles.wrapper, { height: maxHeight }, position]}
          >
            <GestureDetector gesture={drag}>
              <View style={styles.panel} testID="bottom-sheet">
                <Handle onClose={requestClose} onPress={slideShut} />
                <View style={[styles.fill, horizontalInsets, styles.contentContainer]}>
                  {hasContent && (
                    <BottomSheetProvider value={context}>
                      <Animated.View style={[styles.fill, animations.fadeIn]}>{content}</Animated.View>
                    </BottomSheetProvider>
                  )}
                </View>
              </View>
            </GestureDetector>
          </Animated.View>
        </View>
      </GestureHandlerRootView>
    </Modal>
  );
}

/** A panel that slides up over everything, rests at one or two heights and follows a drag. */
export function BottomSheetModal(props: BottomSheetModalProps) {
  // Hiding unmounts everything, including the shared values and a slide under way.
  return props.visible ? <BottomSheetModalInner {...props} /> : null;
}

/**
 * Runs when the content mounts: along with the slide as a rule, but after it for lazy content.
 */
const animations = css.create({
  fadeIn: {
    animationDuration: 250,
    animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  },
});

/**
 * The theme's entries are spread last where they are merged, so they win over the values here. The
 * wrapper is 'box-none' so that it takes no touch itself and only its children do.
 */
const useStyles = createStyles(({ bottomSheetModal, semantics }) => ({
  backdrop: {
    ...StyleSheet.absoluteFill,
    backgroundColor: semantics.backgroundCoreScrim,
    pointerEvents: 'none',
  },
  contentContainer: bottomSheetModal.contentContainer,
  fill: { flex: 1 },
  handle: {
    alignSelf: 'center',
    backgroundColor: BOTTOM_SHEET_HANDLE_COLOR,
    borderRadius: 4,
    height: BOTTOM_SHEET_HANDLE_HEIGHT,
    marginVertical: BOTTOM_SHEET_HANDLE_MARGIN_VERTICAL,
    width: 32,
    ...bottomSheetModal.handle,
  },
  // A list longer than the panel must end at the panel's edge, or it could never scroll.
  measured: { flexShrink: 1 },
  overlay: { flex: 1, justifyContent: 'flex-end', ...bottomSheetModal.overlay },
  panel: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderTopLeftRadius: primitives.radius4xl,
    borderTopRightRadius: primitives.radius4xl,
    flex: 1,
    ...bottomSheetModal.container,
  },
  pressArea: { ...StyleSheet.absoluteFill, cursor: 'auto', outlineStyle: 'solid', outlineWidth: 0 },
  wrapper: {
    alignSelf: 'center',
    maxWidth: BOTTOM_SHEET_MAX_WIDTH,
    pointerEvents: 'box-none',
    width: '100%',
  },
}));
