import { useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import type { StateStore } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';

const LINGER_MS = 1500;
const FADING = { transitionDuration: 200, transitionProperty: 'opacity' } as const;

/** The list's offset. It is a store so that scrolling draws nothing but the date. */
export type ScrollStore = StateStore<{ offset: number }>;

interface FloatingDateProps {
  date?: Date;
  scroll: ScrollStore;
  style: StyleProp<ViewStyle>;
}

function useIsAtRest(scroll: ScrollStore, date?: Date) {
  const [isAtRest, setAtRest] = useState(false);
  useEffect(() => {
    if (!date) return;
    let timer: ReturnType<typeof setTimeout>;
    const show = () => {
      setAtRest(false);
      clearTimeout(timer);
      timer = setTimeout(() => setAtRest(true), LINGER_MS);
    };
    show();
    const unsubscribe = scroll.subscribe(show);
    return () => {
      unsubscribe();
      clearTimeout(timer);
    };
  }, [date, scroll]);
  return isAtRest;
}

/** The day of the topmost message. It lies over that message's words, so it fades once the list rests. */
export function FloatingDate({ date, scroll, style }: FloatingDateProps) {
  const { StickyHeader } = useComponentsContext();
  const opacity = useIsAtRest(scroll, date) ? 0 : 1;
  return (
    <Animated.View aria-hidden style={[FADING, { opacity }, style]} testID="sticky-date">
      {StickyHeader && <StickyHeader date={date} />}
    </Animated.View>
  );
}
