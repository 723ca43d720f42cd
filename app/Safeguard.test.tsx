import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { mount } from '../testing/mount';
import { Safeguard } from './Safeguard';
import { button } from './testing/browser';

test('a view that fails leaves a page that starts it again', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  let isBroken = true;
  function Chat() {
    if (isBroken) throw new Error('A record without its text.');
    return <Text>Hello</Text>;
  }
  mount(
    <Safeguard>
      <Chat />
    </Safeguard>,
  );
  await expect.element(page.getByText('Something went wrong')).toBeVisible();
  expect(log).toHaveBeenCalled();
  isBroken = false;
  await button('Try again').click();
  await expect.element(page.getByText('Hello')).toBeVisible();
});
