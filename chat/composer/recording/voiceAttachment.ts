import { FileTypes, generateRandomId, type LocalAttachment } from '../../../clients/chat';
import { resampleWaveformData } from '../../root/audio/resampleWaveformData';
import type { Recording } from '../../root/native/mediaTypes';
import type { AudioRecorderState } from './AudioRecorderManager';

const MOST_AMPLITUDES = 100;
const AAC = { extension: '.aac', mimeType: 'audio/aac' };

/** Known only once the recording has stopped. */
export const addressOf = (recording?: Recording | null) =>
  (typeof recording === 'string' ? recording : recording?.getURI()) || undefined;

export const formatOf = (recording?: Recording) => (typeof recording === 'object' && recording.format) || AAC;

/** The state of a recorder that keeps what the attachment was made of. */
export function toRecorderState({ custom, localMetadata, title = '' }: LocalAttachment): AudioRecorderState {
  const { type: mimeType, uri } = localMetadata.file;
  const format = { extension: title.slice(title.lastIndexOf('.')), mimeType };
  return {
    id: localMetadata.id,
    duration: (custom?.duration ?? 0) * 1000,
    micLocked: true,
    recording: { format, getURI: () => uri },
    status: 'stopped',
    waveformData: custom?.waveform_data ?? [],
  };
}

/** The attachment for a recording that has stopped. */
export function toVoiceAttachment({
  duration: ms,
  id = generateRandomId(),
  recording,
  waveformData,
}: AudioRecorderState): LocalAttachment {
  const { extension, mimeType } = formatOf(recording);
  const name = `audio_recording_${new Date().toISOString().replace(/[.:]/g, '_')}${extension}`;
  const uri = addressOf(recording) ?? '';
  const duration = Math.round(ms) / 1000;
  const waveform_data = resampleWaveformData(waveformData, Math.min(waveformData.length, MOST_AMPLITUDES));
  return {
    asset_url: uri,
    custom: { duration, file_size: 0, mime_type: mimeType, waveform_data },
    localMetadata: {
      file: { duration, name, size: 0, type: mimeType, uri, waveform_data },
      id,
      uploadState: 'pending',
    },
    title: name,
    type: FileTypes.VoiceRecording,
  };
}
