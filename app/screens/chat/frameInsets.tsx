import { createContext, type PropsWithChildren, useContext, useMemo } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

const FrameBottomContext = createContext(0);

/** For a modal, which covers the frame too: the inset that `AboveFrameBottom` keeps from the views inside it. */
export const useFrameBottom = () => useContext(FrameBottomContext);

/** The app's frame already keeps clear of the phone's navigation bar; a view inside this does not do so again. */
export function AboveFrameBottom({ children }: PropsWithChildren) {
  const insets = useSafeAreaInsets();
  const remaining = useMemo(() => ({ ...insets, bottom: 0 }), [insets]);
  return (
    <FrameBottomContext value={insets.bottom}>
      <SafeAreaInsetsContext value={remaining}>{children}</SafeAreaInsetsContext>
    </FrameBottomContext>
  );
}
