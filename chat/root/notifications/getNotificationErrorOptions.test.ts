/*
 * Pins which caught values yield an error: Error instances, strings, even empty ones, and objects
 * with a string message.
 */
import { expect, it } from 'vitest';
import { getNotificationErrorOptions } from './getNotificationErrorOptions';

it.each([
  [new Error('No'), 'No'],
  ['', ''],
  [{ message: 'No' }, 'No'],
  [{ message: 4 }, undefined],
  [null, undefined],
])('getNotificationErrorOptions(%j)', (caught, message) => {
  expect(getNotificationErrorOptions(caught).originalError?.message).toBe(message);
});
