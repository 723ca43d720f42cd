/*
 * Shows voice messages and sound files in messages, then the composer's recorder in each of its
 * stages. The recorder states are written straight into its manager, so no microphone is needed.
 * One upload is kept standing at 40 so that its message can be seen in progress.
 */
import { useEffect } from 'react';
import { type AudioRecorderState, useMessageInputContext } from '../../chat';
import type { MessageComposer, UploadState } from '../../clients/chat';
import { makeAttachment, makeLocalAttachment, makeMessage, people } from '../../clients/chat/testing';
import { ComposerStage } from '../ComposerStage';
import { MessageStates, onBothSides, type Row } from '../MessageStates';
import { useStandingUploads } from '../useStandingUploads';

/**
 * A made-up waveform of 100 values. The product of sine and cosine lies between -1 and 1, so its
 * absolute value stays between 0 and 1.
 */
const SPEECH = Array.from({ length: 100 }, (_, at) => Math.abs(Math.sin(at / 5) * Math.cos(at / 1.7)));
const RECORDING = { audioRecordingEnabled: true };

const voice = makeAttachment.voiceRecording({
  custom: { duration: 12, mime_type: 'audio/aac', waveform_data: SPEECH },
});
const song = (state: UploadState) =>
  makeLocalAttachment(state, { duration: 184, name: 'Happy birthday.mp3', type: 'audio/mpeg' });

/**
 * Shared by `UPLOADS` and the 'Uploading' row, so that the progress belongs to the attachment on
 * show.
 */
const running = song('uploading');
const UPLOADS: Parameters<typeof useStandingUploads>[0] = [[running, 40]];

/**
 * The sound file replaces `custom` as a whole, so it loses the waveform and keeps just a duration:
 * 3723 seconds, or 1:02:03.
 */
const STATES: Record<string, Row[]> = {
  Alone: onBothSides({ attachments: [voice] }),
  'With a text': onBothSides({ attachments: [voice], text: 'Her first word!' }),
  'As an answer': onBothSides({ attachments: [voice], quoted_message: makeMessage() }),
  'A sound file': onBothSides({ attachments: [{ ...voice, custom: { duration: 3723 }, type: 'audio' }] }),
  Uploading: [{ attachments: [running], status: 'sending', text: '', user: people.anna }],
};

const RECORDER_STATES: Record<string, Partial<AudioRecorderState>> = {
  Held: { status: 'recording' },
  Locked: { micLocked: true, status: 'recording' },
  Stopped: { micLocked: true, status: 'stopped' },
};

/**
 * Renders nothing, but has to be a child of the stage, since it takes the recorder from the input
 * context there.
 */
function Recorded({ state }: { state: Partial<AudioRecorderState> }) {
  const recorder = useMessageInputContext().audioRecorderManager;
  // `state` is spread last, so an entry of `RECORDER_STATES` can override the sample recording.
  useEffect(
    () =>
      recorder.state.partialNext({
        duration: 10_000,
        recording: 'blob:made-up',
        waveformData: SPEECH,
        ...state,
      }),
    [recorder, state],
  );
  return null;
}

/**
 * The voice recording is laid over a finished local attachment: its own fields win, and the ones
 * it lacks come from the local one.
 */
const holdingSounds = ({ attachmentManager }: MessageComposer) =>
  attachmentManager.upsertAttachments([{ ...song('finished'), ...voice }, song('finished'), song('failed')]);

export default function VoiceMessages() {
  useStandingUploads(UPLOADS);
  return (
    <MessageStates states={STATES}>
      <ComposerStage headroom={80} name="The microphone" props={RECORDING} />
      {Object.entries(RECORDER_STATES).map(([name, state]) => (
        <ComposerStage headroom={80} key={name} name={name} props={RECORDING}>
          <Recorded state={state} />
        </ComposerStage>
      ))}
      <ComposerStage name="Waiting to be sent" prepare={holdingSounds} />
    </MessageStates>
  );
}
