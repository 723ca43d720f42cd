import { userEvent } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { button } from '../testing/browser';
import { Button } from './Button';

test('a button that was pressed by key has the focus again once it is done', async () => {
  const draw = (busy: boolean) => (
    <Button label="Save name" busy={busy} onPress={() => rerender(draw(true))} />
  );
  const { rerender } = mount(draw(false));
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => document.activeElement).toBe(document.body);
  rerender(draw(false));
  await expect.element(button('Save name')).toHaveFocus();
});
