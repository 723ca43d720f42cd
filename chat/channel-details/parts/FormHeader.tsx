import { useState } from 'react';
import { View } from 'react-native';
import { useWhileShown } from '../../../common';
import { keyboard } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { Button, type ButtonProps } from '../../ui/button/Button';
import { Spinner } from '../../ui/indicators/Spinner';
import { centred, square } from '../../ui/shapes';
import { ICON_SIZE } from '../look';
import { ModalHeader } from './ModalHeader';

interface FormHeaderProps extends Pick<ButtonProps, 'accessibilityLabel' | 'style' | 'testID'> {
  canSubmit: boolean;
  onClose: () => void;
  submit: () => Promise<void>;
  title: string;
}

// Centring takes the spinner's own margin out.
const Busy = () => (
  <View style={[centred, square(ICON_SIZE)]}>
    <Spinner {...square(ICON_SIZE)} />
  </View>
);

/** The header of a form, whose confirm button submits it and, when that went well, closes it. */
export function FormHeader({ canSubmit, onClose, submit, title, ...button }: FormHeaderProps) {
  const { icons } = useComponentsContext();
  const [isBusy, setBusy] = useState(false);
  // A slow upload can end after its form has gone, and `onClose` would then shut the next one.
  const close = useWhileShown(onClose);

  async function confirm() {
    keyboard.dismiss();
    setBusy(true);
    try {
      await submit();
      close();
    } catch {
      // The operation has shown its failure, and the form stays as it is for another try.
    }
    setBusy(false);
  }

  const confirmButton = (
    <Button
      {...button}
      aria-busy={isBusy}
      disabled={isBusy || !canSubmit}
      iconOnly
      LeadingIcon={isBusy ? Busy : icons.Checkmark}
      onPress={confirm}
      type="solid"
      variant="primary"
    />
  );
  return <ModalHeader onClose={onClose} rightAction={confirmButton} title={title} />;
}
