/*
 * Provides the modal that holds a sub-screen of the channel details, and a button that opens a
 * form in such a modal. The modal leaves its visibility to its owner and reports by `onClose` when
 * it should go: on a request of the system, or on a signal from the store in the details context.
 * The button is such an owner and keeps the visible flag itself.
 */
import { type PropsWithChildren, type ReactNode, useEffect, useState } from 'react';
import type { ModalProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { COVERABLE_MODAL, Modal } from '../../../platform';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { Button, type ButtonProps } from '../../ui/button/Button';
import { useHorizontalInsets } from '../../ui/useHorizontalInsets';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface ChannelDetailsModalProps extends PropsWithChildren {
  /** The name under which a screen reader knows it. */
  accessibilityLabel?: string;
  /**
   * Can be called while the modal is already hidden, as the signal is followed whatever `visible`
   * says, so it must do no harm then.
   */
  onClose: () => void;
  presentationStyle?: ModalProps['presentationStyle'];
  visible: boolean;
}

/** A sub-screen. Its children are mounted only while it shows, and `closeModals` closes it. */
export function ChannelDetailsModal({
  accessibilityLabel,
  children,
  onClose,
  presentationStyle = 'pageSheet',
  visible,
}: ChannelDetailsModalProps) {
  const styles = useStyles();
  const { body } = useTheme().theme.channelDetails.modal;
  const { top } = useSafeAreaInsets();
  const sides = useHorizontalInsets();
  const { signalStore } = useChannelDetailsContext();
  const { overlay, setOverlay } = useOverlayContext();
  // The arrow hands back what `subscribe` returns, which React runs as the cleanup. The effect
  // subscribes anew whenever `onClose` changes, so a stable function spares that work. A state
  // without a signal is passed over.
  useEffect(() => signalStore.state.subscribe(({ signal }) => signal && onClose()), [onClose, signalStore]);
  // A modal keeps the back button from everybody else, also from the gallery inside it.
  const goBack = () => (overlay === 'none' ? onClose() : setOverlay('none'));

  // The theme's `body` stands last in the style list and can override the top inset and the side
  // insets.
  return (
    <Modal
      {...COVERABLE_MODAL}
      animationType="slide"
      aria-label={accessibilityLabel}
      navigationBarTranslucent
      onRequestClose={goBack}
      presentationStyle={presentationStyle}
      statusBarTranslucent
      visible={visible}
    >
      <GestureHandlerRootView style={[styles.body, { paddingTop: top }, sides, body]}>
        {children}
      </GestureHandlerRootView>
    </Modal>
  );
}

interface FormButtonProps extends Omit<ButtonProps, 'onPress' | 'type' | 'variant'> {
  formTitle: string;
  /** Called in place of opening the form. */
  onPress?: () => void;
  /**
   * Runs on each render of the button, also while the modal is closed, so it should only build
   * elements. Hooks belong in the components it returns, which mount when the modal opens.
   */
  renderForm: (onClose: () => void) => ReactNode;
}

/** A button with the sub-screen that it opens. */
export function FormButton({ formTitle, onPress, renderForm, ...button }: FormButtonProps) {
  const [visible, setVisible] = useState(false);
  // Keeps one identity over all renders, so the modal does not renew its signal subscription each
  // time the button renders.
  const close = useStableCallback(() => setVisible(false));
  // With an `onPress` from outside, the button neither sets the flag nor renders a modal, and
  // `renderForm` is not called.
  return (
    <>
      <Button {...button} onPress={onPress ?? (() => setVisible(true))} type="outline" variant="secondary" />
      {!onPress && (
        <ChannelDetailsModal accessibilityLabel={formTitle} onClose={close} visible={visible}>
          {renderForm(close)}
        </ChannelDetailsModal>
      )}
    </>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  body: { backgroundColor: semantics.backgroundCoreElevation1, flex: 1 },
}));
