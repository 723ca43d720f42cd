import { StrictMode } from 'react';
import { Text } from 'react-native';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { Modal } from './Modal';

test.each(['none', 'slide'] as const)(
  'with the animation "%s" it opens in strict mode',
  async (animation) => {
    const close = vi.fn();
    const draw = (isOpen: boolean) => (
      <StrictMode>
        {isOpen && (
          <Modal animationType={animation} onRequestClose={close}>
            <Text>Results</Text>
          </Modal>
        )}
      </StrictMode>
    );
    const { rerender } = mount(draw(false));
    const before = document.body.childElementCount;
    rerender(draw(true));

    await expect.element(page.getByRole('dialog').getByText('Results')).toBeVisible();
    await userEvent.keyboard('{Escape}');
    expect(close).toHaveBeenCalledOnce();
    rerender(draw(false));
    await expect.poll(() => document.body.childElementCount).toBe(before);
  },
);
