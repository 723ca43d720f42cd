import { useEffect, useRef } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';

/** The chat that was opened without a pointer. Its row has the focus again when the list comes back. */
let openedByKey: ChatChannel | undefined;

export function noteOpened(channel: ChatChannel, { nativeEvent }: GestureResponderEvent) {
  // A browser's click that a key or a screen reader made has no count.
  const isByKey = (nativeEvent as unknown as MouseEvent).detail === 0;
  openedByKey = isByKey ? channel : undefined;
}

export function useKeptFocus(channel: ChatChannel) {
  const row = useRef<View>(null);
  useEffect(() => {
    if (openedByKey === channel) row.current?.focus();
  }, [channel]);
  return row;
}

/** For the list, whose effects run after those of its first rows: a row that is scrolled to later must not take it. */
export function useKeptFocusOnce() {
  useEffect(() => {
    openedByKey = undefined;
  }, []);
}
