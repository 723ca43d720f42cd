const HEADER_BYTES = 44;
const SAMPLE_BYTES = 2;
const PCM = 1;

/** A WAV file of one channel in 16 bits, from samples between -1 and 1. */
export function encodeWav(samples: Float32Array, sampleRate: number): Uint8Array<ArrayBuffer> {
  const dataBytes = samples.length * SAMPLE_BYTES;
  const bytes = new Uint8Array(HEADER_BYTES + dataBytes);
  const file = new DataView(bytes.buffer);
  const writeText = (offset: number, text: string) => bytes.set(new TextEncoder().encode(text), offset);

  writeText(0, 'RIFF');
  file.setUint32(4, bytes.length - 8, true);
  writeText(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  file.setUint16(20, PCM, true);
  file.setUint16(22, 1, true);
  file.setUint32(24, sampleRate, true);
  file.setUint32(28, sampleRate * SAMPLE_BYTES, true);
  file.setUint16(32, SAMPLE_BYTES, true);
  file.setUint16(34, SAMPLE_BYTES * 8, true);
  writeText(36, 'data');
  file.setUint32(40, dataBytes, true);
  samples.forEach((sample, index) => {
    file.setInt16(HEADER_BYTES + index * SAMPLE_BYTES, Math.max(-1, Math.min(1, sample)) * 0x7fff, true);
  });
  return bytes;
}
