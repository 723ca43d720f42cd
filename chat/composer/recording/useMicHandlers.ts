import { useEffect, useRef } from 'react';
import { aim, openAppSettings } from '../../../platform';
import { useActiveAudioPlayer } from '../../root/audio/AudioPlayerContext';
import { NOTICE_DURATION_MS } from '../../root/constants';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useStableCallback } from '../../root/useStableCallback';
import type { AudioRecordingButtonInputs } from './AudioRecordingButton';
import { told } from './recorderState';
import { keepInReach } from './useAudioRecorder';
import type { HoldEnd } from './useMicGesture';

const ORIGIN = { emitter: 'AudioRecordingButton' };

function useMicNotices() {
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  const label = t('common.openSettings.label', 'Open Settings');
  return {
    askForPermission: () =>
      addNotification({
        message: t(
          'messageInput.audioRecorder.permissionDenied.text',
          'Please allow Audio permissions in settings.',
        ),
        options: {
          actions: openAppSettings && [{ handler: openAppSettings, label }],
          duration: 0,
          severity: 'warning',
          type: 'permission:audio:recording:blocked',
        },
        origin: ORIGIN,
      }),
    hintAtHolding: () =>
      addNotification({
        message: t('messageInput.audioRecorder.holdToRecord.text', 'Hold to record. Release to save.'),
        options: {
          duration: NOTICE_DURATION_MS,
          severity: 'info',
          type: 'validation:audio:recording:hold-required',
        },
        origin: ORIGIN,
      }),
  };
}

/** What a tap on the microphone, a hold and the end of a hold do. */
export function useMicHandlers(inputs: AudioRecordingButtonInputs) {
  const { audioRecorderManager: recorder, cancellableDuration, recording, status } = inputs;
  const { askForPermission, hintAtHolding } = useMicNotices();
  const activePlayer = useActiveAudioPlayer();
  const isHeld = useRef(false);

  async function onLongPressHandler() {
    isHeld.current = true;
    if (inputs.handleLongPress) return inputs.handleLongPress();
    if (recording) return;
    activePlayer?.pause();
    const started = await inputs.startVoiceRecording();
    if (started) NativeHandlers.triggerHaptic?.('impactHeavy');
    else if (started === false) askForPermission();
  }

  function onPressHandler() {
    if (!aim.isTrue) return;
    inputs.handlePress?.();
    if (recording) return;
    NativeHandlers.triggerHaptic?.('notificationError');
    hintAtHolding();
  }

  function resetAudioRecording() {
    NativeHandlers.triggerHaptic?.('notificationSuccess');
    inputs.deleteVoiceRecording().catch(told);
  }

  /** What was said so far is kept, and a start that is still pending must not outlast the finger. */
  function breakOff() {
    keepInReach(recorder);
    inputs.stopVoiceRecording().catch(told);
  }

  function micLockHandler() {
    if (status === 'recording') recorder.micLocked = true;
    else breakOff();
  }

  function onTouchGestureEnd() {
    if (cancellableDuration) NativeHandlers.triggerHaptic?.('notificationError');
    if (cancellableDuration || status !== 'recording') resetAudioRecording();
    else void inputs.uploadVoiceRecording(inputs.audioRecordingSendOnComplete);
  }

  const endings = {
    cancel: resetAudioRecording,
    finish: onTouchGestureEnd,
    lock: micLockHandler,
    lost: breakOff,
  };
  const onHoldEnd = useStableCallback((end: HoldEnd) => {
    if (!isHeld.current) return;
    isHeld.current = false;
    endings[end]();
  });

  // The button can give way under the finger, to a draft from another phone for one.
  useEffect(() => () => onHoldEnd('lost'), [onHoldEnd]);

  return { onHold: onLongPressHandler, onHoldEnd, onTap: onPressHandler };
}
