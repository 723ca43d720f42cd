import { FileTypes, generateRandomId, type LocalAttachment } from '../../../clients/chat';
import { resampleWaveformData } from '../../root/audio/resampleWaveformData';
import type { Recording } from '../../root/native/mediaTypes';
import { type AudioRecorderState, addressOf } from './AudioRecorderManager';

const MOST_AMPLITUDES = 100;
const AAC = { extension: '.aac', mimeType: 'audio/aac' };

export const formatOf = (recording?: Recording) => (typeof recording === 'object' && recording.format) || AAC;

/** The attachment for a recording that has stopped. */
export function toVoiceAttachment({
  duration: ms,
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
      id: generateRandomId(),
      uploadState: 'pending',
    },
    title: name,
    type: FileTypes.VoiceRecording,
  };
}
