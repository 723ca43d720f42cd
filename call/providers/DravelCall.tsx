/*
 * Provides one call to the views below it and runs the side work of that call next to them. Hooks
 * that are wanted for their effect alone sit in small components that draw nothing: there they run
 * below the provider, while a hook in DravelCall itself would run above it.
 */
import { type PropsWithChildren, useEffect } from 'react';
import type { Call } from '../../clients/call';
import { CallSound } from './audio/CallSound';
import { useScreenShareAudioMixing } from './audio/useScreenShareAudioMixing';
import { DravelCallProvider } from './bindings/contexts';
import { AppStateListener } from './effects/AppStateListener';
import {
  AudioInterruptionTracer,
  AudioSessionDiagnosticsTracer,
  DeviceStats,
  useCallingExpWithCallingStateEffect,
} from './effects/tracers';
import { useAndroidKeepCallAliveEffect } from './keep-alive/useAndroidKeepCallAliveEffect';
import { PictureSizes } from './media/PictureSizes';
import { canAddPushWSSubscriptionsRef, pushUnsubscriptionCallbacks } from './pushSubscriptions';

export interface DravelCallProps {
  call: Call;
}

/**
 * Makes a call the current one below it, and does the work that goes with it: that starts before the screens' own. The
 * call goes on without this view, until `call.leave()`.
 */
export function DravelCall({ call, children }: PropsWithChildren<DravelCallProps>) {
  return (
    <DravelCallProvider call={call}>
      <AppStateListener />
      <AndroidKeepCallAlive />
      <CallingExpWithCallingState />
      <ClearPushWSSubscriptions />
      <ScreenShareAudioMixer />
      <DeviceStats />
      <AudioInterruptionTracer />
      <AudioSessionDiagnosticsTracer />
      <CallSound />
      <PictureSizes />
      {children}
    </DravelCallProvider>
  );
}

function AndroidKeepCallAlive() {
  useAndroidKeepCallAliveEffect();
  return null;
}

function CallingExpWithCallingState() {
  useCallingExpWithCallingStateEffect();
  return null;
}

function ClearPushWSSubscriptions() {
  // Runs once when the view appears, and not again when it is given another call. It ends the
  // subscriptions collected so far, then marks that none may be added until this view is gone. The
  // callbacks are copied into an array first, so one that changes the map does not disturb the
  // loop.
  useEffect(() => {
    for (const unsubscribe of [...pushUnsubscriptionCallbacks.values()].flat()) unsubscribe();
    pushUnsubscriptionCallbacks.clear();
    canAddPushWSSubscriptionsRef.current = false;
    return () => {
      canAddPushWSSubscriptionsRef.current = true;
    };
  }, []);
  return null;
}

function ScreenShareAudioMixer() {
  useScreenShareAudioMixing();
  return null;
}
