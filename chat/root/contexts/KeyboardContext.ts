/*
 * Offers a way to dismiss the keyboard, falling back to the platform's own `dismiss`, so the hook
 * also works without a provider.
 */
import { useContext } from 'react';
import { keyboard } from '../../../platform';
import { createScopedContext } from './scopedContext';

export interface KeyboardContextValue {
  dismissKeyboard: () => void;
}

export const KeyboardContext = createScopedContext<KeyboardContextValue>('KeyboardContext', {
  dismissKeyboard: keyboard.dismiss,
});
export const KeyboardProvider = KeyboardContext.Provider;
export const useKeyboardContext = () => useContext(KeyboardContext);
