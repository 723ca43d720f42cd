import { commands, page } from 'vitest/browser';
import { type RenderOptions, render } from '../../testing';
import { mergeThemes } from '../../theme/mergeThemes';
import { defaultIcons } from '../icons/defaultIcons';
import { Button, type ButtonProps } from './Button';

const { semantics } = mergeThemes({ scheme: 'light' });
const NONE = 'rgba(0, 0, 0, 0)';
const button = page.getByRole('button');
const icons = { LeadingIcon: defaultIcons.Search, TrailingIcon: defaultIcons.SendRight };
const leftOf = (testID: string) => page.getByTestId(testID).element().getBoundingClientRect().left;

function draw(props: Partial<ButtonProps>, options?: RenderOptions) {
  render(<Button label="Save" type="solid" variant="primary" {...props} />, options);
  return button.element().parentElement!;
}

afterEach(() => document.documentElement.removeAttribute('dir'));

test.each([
  [{}, semantics.textOnAccent, { backgroundColor: semantics.accentPrimary, borderTopWidth: '0px' }],
  [
    { variant: 'destructive', type: 'outline' },
    semantics.accentError,
    { backgroundColor: NONE, borderTop: `1px solid ${semantics.accentError}` },
  ],
  [{ disabled: true }, semantics.textDisabled, { backgroundColor: semantics.backgroundUtilityDisabled }],
  [
    { disabled: true, type: 'outline' },
    semantics.textDisabled,
    { backgroundColor: NONE, borderTopColor: semantics.borderUtilityDisabled },
  ],
  [
    { variant: 'secondary', type: 'ghost' },
    semantics.textPrimary,
    { backgroundColor: NONE, borderTopWidth: '0px' },
  ],
] as const)('%o takes its colours from the theme', (props, color, boxStyle) => {
  const box = draw({ ...props, ...icons });
  expect(box).toHaveStyle(boxStyle);
  expect(page.getByText('Save').element()).toHaveStyle({ color });
  expect(box.querySelector('path')).toHaveAttribute('stroke', color);
});

test('with a label it fills its container', () => {
  expect(draw({ size: 'lg' }).getBoundingClientRect()).toMatchObject({ width: 390, height: 48 });
});

test('with only an icon it is a circle without label, and takes the trailing icon for want of a leading one', () => {
  const box = draw({ iconOnly: true, size: 'sm', TrailingIcon: defaultIcons.ArrowUpRight });
  expect(box.getBoundingClientRect()).toMatchObject({ width: 32, height: 32 });
  expect(box.querySelector('svg')!.getBoundingClientRect()).toMatchObject({ width: 20, height: 20 });
  expect(box.textContent).toBe('');
});

test.each(['ltr', 'rtl'])('the leading icon stands on the left in a %s layout', (direction) => {
  document.dir = direction;
  draw(icons);
  expect(leftOf('search-icon')).toBeLessThan(leftOf('send-right'));
});

test('the pressed tint takes the place of the selected one until the press ends', async () => {
  const onPress = vi.fn();
  draw({ onPress, selected: true });
  await commands.mouse([100, 20, 'down']);
  await expect.element(button).toHaveStyle({ backgroundColor: semantics.backgroundUtilityPressed });
  await commands.mouse([100, 20, 'up']);
  await expect.element(button).toHaveStyle({ backgroundColor: semantics.backgroundUtilitySelected });
  expect(onPress).toHaveBeenCalledOnce();
});

test('a press close beside a small button counts', async () => {
  const onPress = vi.fn();
  const { bottom, right } = draw({ hitSlop: 8, iconOnly: true, onPress, size: 'sm' }).getBoundingClientRect();
  await commands.mouse([right + 6, bottom - 16, 'down'], [right + 6, bottom - 16, 'up']);
  expect(onPress).toHaveBeenCalledOnce();
});

test('disabled, it takes no press and reports its states', async () => {
  const onPress = vi.fn();
  draw({ disabled: true, onPress, selected: true });
  await button.click({ force: true });
  expect(onPress).not.toHaveBeenCalled();
  expect(button.element()).toHaveAttribute('aria-disabled', 'true');
  expect(button.element()).toHaveAttribute('aria-pressed', 'true');
});

test.each([
  [true, 'Sheet opened'],
  [false, 'Plain'],
])('with accessibility enabled: %s it is called "%s"', (enabled, name) => {
  draw(
    {
      accessibilityLabel: 'Plain',
      accessibilityLabelKey: 'uiComponents.bottomSheetModal.opened.accessibilityLabel',
    },
    { overlay: { accessibility: { enabled } } },
  );
  expect(button.element()).toHaveAccessibleName(name);
});
