/*
 * Shows the button in every mix of variant and type, and then by icon, selection, disabled state,
 * size and label length. EveryKind draws the full mix, and the rows give it the properties that
 * its buttons share.
 */
import { StyleSheet } from 'react-native';
import { Button, type ButtonProps, ChevronRight, Plus, SendRight } from '../../chat';
import { State, States } from '../States';

const VARIANTS = ['primary', 'secondary', 'destructive'] as const;
const TYPES = ['solid', 'outline', 'ghost'] as const;
const SIZES = ['sm', 'md', 'lg'] as const;
const PRIMARY = { type: 'solid', variant: 'primary' } as const;

/**
 * Three variants with three types give nine buttons. Type and variant come after the spread, so a
 * caller can't override them.
 */
function EveryKind(props: Partial<ButtonProps>) {
  return VARIANTS.flatMap((variant) =>
    TYPES.map((type) => <Button {...props} key={variant + type} type={type} variant={variant} />),
  );
}

/**
 * The icon set carries size 'sm' for the rows that spread it whole. In the row of sizes, size
 * stands after both spreads, so that it wins over this value.
 */
export default function Buttons() {
  const icon = { accessibilityLabel: 'Send', iconOnly: true, LeadingIcon: SendRight, size: 'sm' } as const;
  return (
    <States>
      <State name="Primary, secondary and destructive; solid, outline and ghost" row>
        <EveryKind label="Save" style={styles.third} />
      </State>
      <State name="Icon only" row>
        <EveryKind {...icon} />
      </State>
      <State name="Selected" row>
        <EveryKind {...icon} selected />
      </State>
      <State name="Disabled" row>
        {TYPES.map((type) => (
          <Button disabled key={type} label="Save" style={styles.third} type={type} variant="primary" />
        ))}
      </State>
      <State name="Sizes" row>
        {SIZES.map((size) => (
          <Button {...PRIMARY} key={size} label={size} size={size} style={styles.hug} />
        ))}
        {SIZES.map((size) => (
          <Button {...PRIMARY} {...icon} key={`icon-${size}`} size={size} />
        ))}
      </State>
      <State name="Icons beside the label">
        <Button {...PRIMARY} LeadingIcon={Plus} label="Add people" TrailingIcon={ChevronRight} />
        <Button
          {...PRIMARY}
          LeadingIcon={Plus}
          label="A label that is far too long for the room that the button has"
        />
      </State>
    </States>
  );
}

/**
 * Three buttons of 30% take up 90% of a row, which leaves a tenth for the gaps, so each variant
 * gets a line of its own.
 */
const styles = StyleSheet.create({ third: { width: '30%' }, hug: { width: 'auto' } });
