import type { SharedValue } from 'react-native-reanimated';
import { createScopedContext, useRequiredContext } from '../root/contexts/scopedContext';

/** How many points the finger has travelled since it began to drag a microphone button. */
export interface MicPositionContextValue {
  /** Negative to the left. */
  micPositionX: SharedValue<number>;
  /** Negative upwards. */
  micPositionY: SharedValue<number>;
}

const MicPositionContext = createScopedContext<MicPositionContextValue>('MicPositionContext');

export const MicPositionProvider = MicPositionContext.Provider;

export const useMicPositionContext = () =>
  useRequiredContext(
    MicPositionContext,
    'The useMicPositionContext hook was called outside of the MicPositionProvider. Make sure MessageComposer wraps the subtree where mic positions are used.',
  );
