import { useComponentsContext } from '../../root/components/ComponentsContext';
import { Button, type ButtonProps } from './Button';

/** The cross in the header of a modal or a sheet. */
export function CloseButton(props: Partial<ButtonProps>) {
  const { icons } = useComponentsContext();
  return (
    <Button
      accessibilityLabelKey="common.close.accessibilityLabel"
      iconOnly
      LeadingIcon={icons.Cross}
      size="md"
      type="outline"
      variant="secondary"
      {...props}
    />
  );
}
