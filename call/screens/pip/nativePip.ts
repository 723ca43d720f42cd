import { type ComponentType, createContext, type Ref } from 'react';
import type { CallParticipant } from '../../../clients/call';
import type { Size } from '../shared/layout';

/** Stands for one native view in the calls that concern it. */
export type NativePipHandle = object;

export interface RTCViewPipNativeProps {
  connectionQuality: NonNullable<CallParticipant['connectionQuality']>;
  hasAudio: boolean;
  isPinned: boolean;
  isReconnecting: boolean;
  isScreenSharing: boolean;
  isSpeaking: boolean;
  isTrackPaused: boolean;
  mirror: boolean;
  onPiPChange(isActive: boolean): void;
  onWindowSizeChange(size: Size): void;
  participantImageURL?: string;
  participantName?: string;
  ref: Ref<NativePipHandle>;
  streamURL?: string;
}

/** The system's picture-in-picture window on iOS. */
export interface NativePip {
  onNativeCallClosed(handle: NativePipHandle): void;
  onNativeDimensionsUpdated(handle: NativePipHandle, width: number, height: number): void;
  RTCViewPipNative: ComponentType<RTCViewPipNativeProps>;
}

/** An iOS build provides its native side here. Android and the browser have none. */
export const NativePipContext = createContext<NativePip | undefined>(undefined);

/** False while the window may show the own picture, so that the camera must run on in the background. */
export const shouldDisableIOSLocalVideoOnBackgroundRef = { current: true };
