/*
 * Checks how the swipe wrapper combines what a row passes in with its defaults. Each test draws a
 * list whose rows are a plain text inside the wrapper, drags the first one to the left and looks
 * at the buttons that appear.
 */
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { drag } from '../../../testing/drag';
import { renderChannelList } from '../../testing';
import { ChannelSwipableWrapper, type ChannelSwipableWrapperProps } from './ChannelSwipableWrapper';

async function swipeRowWith(props: Partial<ChannelSwipableWrapperProps>) {
  const ChannelPreview = ({ channel }: Pick<ChannelSwipableWrapperProps, 'channel'>) => (
    <ChannelSwipableWrapper channel={channel} {...props}>
      <Text style={{ height: 80 }}>Row</Text>
    </ChannelSwipableWrapper>
  );
  // The list's own swipe actions are off, because `ChannelPreview` would otherwise put a second
  // wrapper around this one.
  await renderChannelList({ components: { ChannelPreview }, props: { swipeActionsEnabled: false } });
  await expect.element(page.getByText('Row').first()).toBeVisible();
  // The height of 40 is the middle of a row that is 80 high.
  await drag('mouse', [340, 40], [100, 40]);
}

test("a row's own items win over the list's", async () => {
  await swipeRowWith({
    getChannelActionItems: ({ defaultItems }) =>
      defaultItems.filter(({ id }) => id === 'pin').map((item) => ({ ...item, placement: 'swipe' })),
  });
  await expect.element(page.getByTestId('swipe-action-pin')).toBeVisible();
  // Asked only once the pin button is visible, so the buttons are known to have been drawn.
  expect(page.getByTestId('swipe-action-mute').query()).toBeNull();
});

test("a caller's buttons replace the kit's", async () => {
  await swipeRowWith({
    swipableProps: { renderRightActions: () => <Text style={{ width: 80 }}>Mine</Text> },
  });
  await expect.element(page.getByText('Mine')).toBeVisible();
  expect(page.getByTestId('swipe-action-openSheet').query()).toBeNull();
});

test('a row that shares no sheet with a list has its own', async () => {
  await swipeRowWith({});
  await page.getByTestId('swipe-action-openSheet').click();
  await expect.element(page.getByTestId('bottom-sheet').getByText('Pin Group')).toBeVisible();
});
