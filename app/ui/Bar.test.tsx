import { TextInput } from 'react-native';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { zoomPage } from '../../testing/resize';
import { button } from '../testing/browser';
import { Bar, BarButton } from './Bar';

test('a bar offers only the controls that it was given', () => {
  mount(<Bar title="Vinto" />);
  expect(page.getByRole('button').elements()).toEqual([]);
});

test('a long title is cut and leaves the controls their place', async () => {
  const title = 'Summer at the lake '.repeat(5).trim();
  const onTitle = vi.fn();
  mount(
    <Bar title={title} onBack={() => {}} onTitle={onTitle}>
      <BarButton label="Voice call" icon="Call" onPress={() => {}} />
    </Bar>,
  );
  await expect.element(button('Back')).toBeInViewport({ ratio: 1 });
  await expect.element(button('Voice call')).toBeInViewport({ ratio: 1 });
  await button(`${title}. Details`).click();
  expect(onTitle).toHaveBeenCalledOnce();
});

test("on a zoomed page a chat's name is whole, and its buttons stand under it", async () => {
  await zoomPage();
  mount(
    <Bar title="Familie" onBack={() => {}} onTitle={() => {}}>
      <BarButton label="Voice call" icon="Call" onPress={() => {}} />
      <BarButton label="Video call" icon="Video" onPress={() => {}} />
    </Bar>,
  );
  const name = page.getByRole('heading', { level: 1 }).getByText('Familie').element();
  expect(name.scrollWidth).toBeLessThanOrEqual(name.clientWidth);
  for (const call of ['Voice call', 'Video call']) {
    await expect.element(button(call)).toBeInViewport({ ratio: 1 });
    const { top } = button(call).element().getBoundingClientRect();
    expect(top).toBeGreaterThanOrEqual(name.getBoundingClientRect().bottom);
  }
});

test('whoever was typing types on after a press in the bar, and does not press it again', async () => {
  const onPress = vi.fn();
  mount(
    <>
      <Bar title="Rose">
        <BarButton label="Voice call" icon="Call" onPress={onPress} />
      </Bar>
      <TextInput autoFocus aria-label="Message" />
    </>,
  );
  await button('Voice call').click();
  await userEvent.keyboard('Call me back');
  await expect.element(page.getByLabelText('Message')).toHaveValue('Call me back');
  expect(onPress).toHaveBeenCalledOnce();
});
