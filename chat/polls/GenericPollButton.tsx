import { Button, type ButtonProps } from '../ui/button/Button';

export type GenericPollButtonProps = Partial<ButtonProps>;

/** The button of every action on a poll. */
export function GenericPollButton({
  size = 'sm',
  type = 'ghost',
  variant = 'secondary',
  ...button
}: GenericPollButtonProps) {
  return <Button {...button} size={size} type={type} variant={variant} />;
}
