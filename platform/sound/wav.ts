const HEADER_BYTES = 44;
const SAMPLE_BYTES = 2;
const PCM = 1;

/** A 16-bit sample from one between -1 and 1. */
export const toPcm = (sample: number) => Math.max(-1, Math.min(1, sample)) * 0x7fff;

/** What stands before the samples in a WAV file of one channel in 16 bits. */
export function wavHeader(sampleCount: number, sampleRate: number): Uint8Array<ArrayBuffer> {
  const dataBytes = sampleCount * SAMPLE_BYTES;
  const header = new Uint8Array(HEADER_BYTES);
  const fields = new DataView(header.buffer);
  const writeText = (offset: number, text: string) => header.set(new TextEncoder().encode(text), offset);

  writeText(0, 'RIFF');
  fields.setUint32(4, HEADER_BYTES - 8 + dataBytes, true);
  writeText(8, 'WAVEfmt ');
  fields.setUint32(16, 16, true);
  fields.setUint16(20, PCM, true);
  fields.setUint16(22, 1, true);
  fields.setUint32(24, sampleRate, true);
  fields.setUint32(28, sampleRate * SAMPLE_BYTES, true);
  fields.setUint16(32, SAMPLE_BYTES, true);
  fields.setUint16(34, SAMPLE_BYTES * 8, true);
  writeText(36, 'data');
  fields.setUint32(40, dataBytes, true);
  return header;
}
