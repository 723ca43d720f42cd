import { type RefObject, useEffect, useMemo, useState } from 'react';
import type { View } from 'react-native';
import { generateRandomId, type Message } from '../../../clients/chat';
import { aim } from '../../../platform';
import { useMessageListItemContext } from '../../channel/list/MessageListItemContext';
import { useKeyboardContext } from '../../root/contexts/KeyboardContext';
import type { MessageOverlayRuntimeValue, OverlayRect } from '../../root/contexts/MessageOverlayContexts';
import {
  type MeasuringInsets,
  measureInWindow,
  useMeasuringInsets,
} from '../../root/overlay/measureInWindow';
import {
  closeOverlay,
  openOverlay,
  overlayStore,
  setOverlayMessageH,
  useIsOverlayActive,
} from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';

/** The views of one message that the overlay needs, and where they stood when it last opened. */
function createViews() {
  const targets = new Map<string, View | null>();
  const anchorRef: RefObject<View | null> = { current: null };
  const anchorRect: RefObject<OverlayRect | undefined> = { current: undefined };
  const targetRect: RefObject<OverlayRect | undefined> = { current: undefined };

  async function measure(targetId: string, insets: MeasuringInsets) {
    const view = targets.get(targetId);
    if (!view) throw new Error(`No message overlay target is registered for target id "${targetId}".`);
    const [target, anchor] = await Promise.all([
      measureInWindow({ current: view }, insets),
      measureInWindow(anchorRef, insets).catch(() => undefined),
    ]);
    // The row may have left the list meanwhile.
    if (!targets.get(targetId)) return undefined;
    targetRect.current = target;
    anchorRect.current = anchor ?? target;
    return target;
  }

  return {
    anchorRect,
    anchorRef,
    measure,
    register: ({ id, view }: { id: string; view: View | null }) => void targets.set(id, view),
    targetRect,
    unregister: (id: string) => void targets.delete(id),
  };
}

/** Lifts one message into the overlay, and follows it there. */
export function useMessageOverlay(messageId: string, messageOverlayTargetId: string) {
  const { dismissKeyboard } = useKeyboardContext();
  const { setNativeScrollability } = useMessageListItemContext();
  const insets = useMeasuringInsets();
  const [views] = useState(createViews);
  const id = useMemo(() => `message-overlay-${messageId || 'unknown'}-${generateRandomId()}`, [messageId]);
  const { active, closing } = useIsOverlayActive(id);

  const isOpen = (overlayId = id) => overlayStore.getLatestValue().id === overlayId;

  const show = useStableCallback(async () => {
    dismissKeyboard();
    try {
      const rect = await views.measure(messageOverlayTargetId, insets);
      if (!rect) return;
      setOverlayMessageH(rect);
      openOverlay({ id, messageId });
    } catch (error) {
      console.error(error);
    }
  });

  /** The finger is still down, so the list must not follow it. */
  const showUnderFinger = async () => {
    setNativeScrollability(false);
    await show();
    // A held finger is no first half of a double tap: what it chooses next is meant.
    aim.forget();
    if (!isOpen()) setNativeScrollability(true);
  };

  const release = useStableCallback((liftedId: string) => {
    setNativeScrollability(true);
    // The message was removed, or its row reused, while it was lifted, which would leave an empty overlay.
    if (isOpen(liftedId)) closeOverlay();
  });
  useEffect(() => (active ? () => release(id) : undefined), [active, id, release]);

  const runtime = useMemo<MessageOverlayRuntimeValue>(
    () => ({
      messageOverlayTargetId,
      overlayActive: active,
      overlayClosing: closing,
      overlayTargetRectRef: views.targetRect,
    }),
    [active, closing, messageOverlayTargetId, views],
  );

  return { id, runtime, show, showUnderFinger, views };
}

/** A lifted message is frozen: it would go on showing deleted words, and offer to answer them. */
export function useCloseOnDeletion(shown: Message, newest: Message) {
  const wasDeleted = newest.type === 'deleted' && shown.type !== 'deleted';
  useEffect(() => {
    if (wasDeleted) closeOverlay();
  }, [wasDeleted]);
}

export type MessageOverlay = ReturnType<typeof useMessageOverlay>;
