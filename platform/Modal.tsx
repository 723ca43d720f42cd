/*
 * Wraps the toolkit's modal so that opening or closing it renews the aim.
 */
import { type ModalProps, Modal as ToolkitModal } from 'react-native';
import { useRenewal } from './aim/useRenewal';

export function Modal(props: ModalProps) {
  useRenewal(props.visible);
  return <ToolkitModal {...props} />;
}
