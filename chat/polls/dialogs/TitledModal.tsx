/*
 * Puts a poll modal and its header together, with one title and one `close` for both; `visible` is
 * fixed, so the owner opens it by mounting and closes it by unmounting.
 */
import { PollModal, type PollModalProps } from './PollModal';
import { PollModalHeader } from './PollModalHeader';

interface TitledModalProps extends Pick<PollModalProps, 'animationType' | 'children'> {
  close: () => void;
  title: string;
}

/** An open poll modal under its header. */
export function TitledModal({ animationType, children, close, title }: TitledModalProps) {
  return (
    <PollModal animationType={animationType} aria-label={title} onRequestClose={close} visible>
      <PollModalHeader onPress={close} title={title} />
      {children}
    </PollModal>
  );
}
