import { StrictMode, useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { slowHand } from '../testing/slowHand';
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

test('a second tap presses nothing in the modal that it opened, nor under the one that it closed', async () => {
  const onPress = vi.fn();
  function Screen() {
    const [isOpen, setOpen] = useState(false);
    const turn = () => {
      onPress(isOpen);
      setOpen(!isOpen);
    };
    return (
      <Pressable onPress={turn} style={StyleSheet.absoluteFill}>
        <Modal visible={isOpen}>
          <Pressable onPress={turn} style={StyleSheet.absoluteFill} />
        </Modal>
      </Pressable>
    );
  }
  mount(<Screen />);
  const tap = slowHand();
  for (const pause of [0, 900, 100, 900]) await tap([200, 400], pause);
  expect(onPress.mock.calls).toEqual([[false], [true]]);
});
