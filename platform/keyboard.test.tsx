import { TextInput } from 'react-native';
import { onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { mount } from '../testing/mount';
import { keyboard } from './keyboard';

test('the keyboard counts as open while any text input has the focus', async () => {
  const events: string[] = [];
  onTestFinished(keyboard.onDidShow(() => events.push('show')));
  onTestFinished(keyboard.onDidHide(() => events.push('hide')));
  mount([<TextInput key="line" />, <TextInput key="text" multiline />]);
  await page.getByRole('textbox').first().click();
  await page.getByRole('textbox').last().click();
  expect(keyboard.isVisible()).toBe(true);
  keyboard.dismiss();
  expect(keyboard.isVisible()).toBe(false);
  expect(events).toEqual(['show', 'hide']);
});

test('the page stays above a keyboard that is laid over it, and is whole again after it', async () => {
  mount(<TextInput autoFocus />);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  const seen = window.visualViewport!;
  const height = vi.spyOn(seen, 'height', 'get');
  const scale = vi.spyOn(seen, 'scale', 'get');
  const scrollTo = vi.spyOn(window, 'scrollTo').mockReturnValue();
  const stop = keyboard.keepPageAbove();
  onTestFinished(() => {
    stop();
    vi.restoreAllMocks();
    // Everybody else who goes by the window's size still has the last one above.
    seen.dispatchEvent(new Event('resize'));
  });
  const pageWith = (visible: number, zoom = 1) => {
    height.mockReturnValue(visible);
    scale.mockReturnValue(zoom);
    seen.dispatchEvent(new Event('resize'));
    return document.body.style.height;
  };
  expect(pageWith(400)).toContain('400px');
  expect(scrollTo).toHaveBeenCalledExactlyOnceWith(0, 0);
  expect(pageWith(document.documentElement.clientHeight)).toBe('');
  expect(pageWith(400, 2)).toBe('');
  pageWith(400);
  keyboard.dismiss();
  expect(document.body.style.height).toBe('');
  await page.getByRole('textbox').click();
  expect(document.body.style.height).toContain('400px');
  stop();
  expect(pageWith(300)).toBe('');
});
