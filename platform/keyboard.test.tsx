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
