/*
 * Checks the overlay root through hooks mounted beneath it. The `overlay` option of `renderHook`
 * carries the provider's props, and `rerender` draws the tree again with the hook still in place.
 * Animated values and the asynchronous start of the translator are polled for.
 */
import { useState } from 'react';
import { userEvent } from 'vitest/browser';
import { onBackPress } from '../platform';
import { useOverlayContext } from './root/contexts/OverlayContext';
import { Draveli18n } from './root/i18n/Draveli18n';
import { useTranslationContext } from './root/i18n/TranslationContext';
import { flushSync, renderHook } from './testing';

test('back closes an open overlay before the screen below hears of it', async () => {
  const { result } = renderHook(useOverlayContext);
  const stepBack = vi.fn(() => true);
  onTestFinished(onBackPress(stepBack));

  flushSync(() => result.current.setOverlay('gallery'));
  // The opening is animated, so Escape is pressed only once the overlay is fully shown.
  await expect.poll(() => result.current.overlayOpacity.get()).toBe(1);

  await userEvent.keyboard('{Escape}');
  await expect.poll(() => result.current.overlayOpacity.get()).toBe(0);
  expect(result.current.overlay).toBe('none');
  expect(stepBack).not.toHaveBeenCalled();

  await userEvent.keyboard('{Escape}');
  expect(stepBack).toHaveBeenCalledOnce();
});

test('the screens keep their state when accessibility is switched on', () => {
  const overlay = { accessibility: { enabled: false } };
  // Each mount makes its own empty object, so getting the same one back proves that nothing was
  // mounted anew.
  const { rerender, result } = renderHook(() => useState({})[0], { overlay });
  const held = result.current;

  overlay.accessibility = { enabled: true };
  rerender();

  expect(result.current).toBe(held);
});

test('a translator that fails to start is reported once, and still used', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const i18nInstance = new Draveli18n({ translations: { 'duration.now': 'at once' } });
  const failure = new Error('No tables');
  const init = vi.spyOn(i18nInstance, 'init').mockRejectedValue(failure);
  const { result, rerender } = renderHook(useTranslationContext, { overlay: { i18nInstance } });

  // A second draw with the same instance must not call `init` again, or the failure would be
  // reported twice.
  rerender();

  await expect.poll(() => warn).toHaveBeenCalledWith('Draveli18n failed to initialize', failure);
  expect(init).toHaveBeenCalledOnce();
  expect(result.current.t('duration.now')).toBe('at once');
});
