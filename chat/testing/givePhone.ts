import { onTestFinished } from 'vitest';
import {
  type NativeHandlerRegistration,
  NativeHandlers,
  registerNativeHandlers,
} from '../root/native/NativeHandlers';

/** Replaces some of the phone's handlers until the test ends. */
export function givePhone(handlers: NativeHandlerRegistration) {
  const before = { ...NativeHandlers };
  registerNativeHandlers(handlers);
  onTestFinished(() => registerNativeHandlers(before));
}
