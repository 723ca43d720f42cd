import { type PropsWithChildren, useCallback } from 'react';
import { View } from 'react-native';
import { Portal } from '../../platform';
import { useMessageContext } from '../root/contexts/MessageContext';
import {
  MessageOverlayTargetProvider,
  useMessageOverlayRuntimeContext,
} from '../root/contexts/MessageOverlayContexts';

export interface MessageOverlayWrapperProps extends PropsWithChildren {
  /** The wrapper whose id is the channel's `messageOverlayTargetId` is lifted. */
  targetId: string;
  testID?: string;
}

/** Marks the part of a message that a long press lifts, and holds its place in the list meanwhile. */
export function MessageOverlayWrapper({ children, targetId, testID }: MessageOverlayWrapperProps) {
  const { registerMessageOverlayTarget, unregisterMessageOverlayTarget } = useMessageContext();
  const { messageOverlayTargetId, overlayActive, overlayTargetRectRef } = useMessageOverlayRuntimeContext();
  const register = useCallback(
    (view: View | null) => {
      if (view) registerMessageOverlayTarget({ id: targetId, view });
      else unregisterMessageOverlayTarget(targetId);
    },
    [registerMessageOverlayTarget, targetId, unregisterMessageOverlayTarget],
  );
  if (targetId !== messageOverlayTargetId) return children;

  const rect = overlayTargetRectRef.current;
  return (
    <>
      <Portal hostName={overlayActive ? 'message-overlay' : undefined}>
        <View collapsable={false} ref={register} testID={testID}>
          <MessageOverlayTargetProvider value>{children}</MessageOverlayTargetProvider>
        </View>
      </Portal>
      {overlayActive && (
        <View
          style={{ height: rect?.h ?? 0, pointerEvents: 'none', width: rect?.w || '100%' }}
          testID={`${testID ?? 'message-overlay-wrapper'}-placeholder`}
        />
      )}
    </>
  );
}
