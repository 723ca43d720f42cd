import { page } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { resize, zoomPage } from '../../testing/resize';
import { button } from '../testing/browser';
import { HomePage } from './HomePage';

const expectWholeName = () => {
  const name = page.getByRole('heading', { name: 'Vinto' }).element();
  expect(name.scrollWidth).toBeLessThanOrEqual(name.clientWidth);
};

test("on the narrowest phone an admin's bar shows the app's whole name beside all its buttons", async () => {
  await resize(320, 568);
  mount(<HomePage admin note="" onNotePress={() => {}} setScreen={() => {}} waitingCount={12} />);
  expectWholeName();
  await expect.element(button('Settings')).toBeInViewport({ ratio: 1 });
});

test("on a zoomed page the app's name is whole, and all buttons stand within the screen", async () => {
  await zoomPage();
  mount(<HomePage admin note="" onNotePress={() => {}} setScreen={() => {}} waitingCount={0} />);
  expectWholeName();
  for (const name of ['People', 'Calls', 'New chat', 'Settings']) {
    await expect.element(button(name)).toBeInViewport({ ratio: 1 });
  }
});
