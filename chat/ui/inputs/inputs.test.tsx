/*
 * Renders `Input` and `SearchInput` in a browser and checks what the user meets there: computed
 * colours, positions, roles and the calls that reach the caller. Each test renders its own field,
 * so none depends on the text or focus that another has left.
 */
import { onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../testing';
import { Input } from './Input';
import { SearchInput } from './SearchInput';

test('the frame shows the focus, and the caller still hears of it', async () => {
  const onFocus = vi.fn();
  render(<Input onFocus={onFocus} title="Name" />);
  const field = page.getByRole('textbox', { name: 'Name' });
  // The border is drawn by the field's parent, so the colour is read there. It is polled below,
  // since it changes only after a render.
  const border = () => getComputedStyle(field.element().parentElement!).borderColor;
  const resting = border();

  await field.click();
  await expect.poll(border).not.toBe(resting);
  expect(onFocus).toHaveBeenCalledOnce();
  (field.element() as HTMLElement).blur();
  await expect.poll(border).toBe(resting);
});

test('only an error is announced', () => {
  const texts = { errorMessage: 'Too long', infoText: 'Any name', successMessage: 'Saved' };
  const { host, rerender } = render(<Input {...texts} state={null} />);
  expect(host.textContent).toBe('Any name');
  rerender(<Input {...texts} state="success" />);
  expect(host.textContent).toBe('Saved');
  // Even with `helperText` switched off the error has to come out, and as an alert.
  rerender(<Input {...texts} helperText={false} state="error" />);
  expect(host.querySelector('[role=alert]')?.textContent).toBe('Too long');
});

// Under `rtl` the magnifier has the larger x, so the comparison gives false, just as `direction
// === 'ltr'` does.
test.each(['ltr', 'rtl'])('under %s the magnifier stands where the text begins', (direction) => {
  document.dir = direction;
  // The direction sits on the shared document and has to go even when the test fails.
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  render(<SearchInput defaultValue="Rose" />);
  const xOf = (testID: string) => page.getByTestId(testID).element().getBoundingClientRect().x;
  expect(xOf('search-icon') < xOf('clear-search')).toBe(direction === 'ltr');
});

test('a search can be cleared while it has text', async () => {
  const onChangeText = vi.fn();
  render(<SearchInput onChangeText={onChangeText} />);
  const clear = page.getByRole('button', { name: 'Clear search' });
  expect(clear.query()).toBeNull();

  await page.getByTestId('search-input').fill('a');
  await clear.click();
  await expect.element(page.getByTestId('search-input')).toHaveValue('');
  await expect.element(clear).not.toBeInTheDocument();
  // The exact list also proves that clearing reports the empty text once, not twice.
  expect(onChangeText.mock.calls).toEqual([['a'], ['']]);
});

// A prop that is present but undefined must not push out the default icon, button or placeholder.
test('a wrapper may hand on inputs that it was not given itself', async () => {
  render(
    <SearchInput
      defaultValue="Rose"
      LeadingIcon={undefined}
      placeholder={undefined}
      TrailingIcon={undefined}
    />,
  );
  await expect.element(page.getByPlaceholder('Search')).toBeVisible();
  for (const testID of ['search-icon', 'clear-search'])
    await expect.element(page.getByTestId(testID)).toBeVisible();
});
