import { type RefObject, useContext } from 'react';
import { createScopedContext } from './scopedContext';

/** The id under which the whole message item is registered as the view to lift. */
export const DEFAULT_MESSAGE_OVERLAY_TARGET_ID = 'message-overlay-target';

/** A rectangle in the window. */
export interface OverlayRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface MessageOverlayRuntimeValue {
  /** Where the lifted view stood when the overlay opened. */
  overlayTargetRectRef: RefObject<OverlayRect | undefined>;
  /** Which registered view of the message the overlay lifts. */
  messageOverlayTargetId: string;
  /** The message is lifted, or on its way back. */
  overlayActive: boolean;
  /** The message is on its way back. */
  overlayClosing: boolean;
}

const RuntimeContext = createScopedContext<MessageOverlayRuntimeValue>('MessageOverlayRuntimeContext', {
  overlayTargetRectRef: { current: undefined },
  messageOverlayTargetId: DEFAULT_MESSAGE_OVERLAY_TARGET_ID,
  overlayActive: false,
  overlayClosing: false,
});
export const MessageOverlayRuntimeProvider = RuntimeContext.Provider;
export const useMessageOverlayRuntimeContext = () => useContext(RuntimeContext);

const TargetContext = createScopedContext('MessageOverlayTargetContext', false);
export const MessageOverlayTargetProvider = TargetContext.Provider;

/** True inside the one view of a message that its overlay lifts. */
export const useMessageOverlayTargetContext = () => useContext(TargetContext);
