import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { hasVideo } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import {
  FloatingParticipantView as DefaultFloatingView,
  type FloatingParticipantViewProps,
} from '../floating/FloatingParticipantView';
import { COVER } from '../shared/layout';
import type { Piece } from '../shared/piece';

/** A bar's last height, 0 until it has one, and the handler that learns it. */
export function useBarHeight() {
  const [height, setHeight] = useState(0);
  // The holder of a bar that is pinned by itself has no height, and may report that last.
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setHeight((before) => layout.height || before);
  return [height, onLayout] as const;
}

export interface FloatingPiece {
  /** Shows the camera while a screen is shared. */
  FloatingParticipantView?: Piece<FloatingParticipantViewProps, 'draggableContainerStyle' | 'participant'>;
}

/** While a screen is shared, the first participant's camera floats over it, between the two bars. */
export function FloatingCamera({
  bottom,
  FloatingParticipantView = DefaultFloatingView,
  top,
}: FloatingPiece & { bottom: number; top: number }) {
  const { useHasOngoingScreenShare, useParticipants } = useCallStateHooks();
  const isShared = useHasOngoingScreenShare();
  const [first] = useParticipants();
  if (!FloatingParticipantView || !isShared || !first || !hasVideo(first) || !top || !bottom) return null;
  return <FloatingParticipantView draggableContainerStyle={{ ...COVER, top, bottom }} participant={first} />;
}
