// Writes the sounds of a call. Each file is one round of its tone, with its pause, and is played in a loop.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './run.mjs';

const RATE = 8000;
/** A note that begins or ends at once clicks. */
const EDGE_SECONDS = 0.01;

const beep = (start, seconds) => ({ start, seconds, hertz: 425, level: 0.25, decay: 0 });
const chime = (start, hertz) => ({ start, seconds: 0.9, hertz, level: 0.4, decay: 6 });
const phrase = (start) =>
  [659.26, 830.61, 987.77, 1318.51].map((hertz, at) => chime(start + at * 0.16, hertz));

const TONES = {
  ring: { seconds: 3, notes: [...phrase(0), ...phrase(0.8)] },
  ringback: { seconds: 4, notes: [beep(0, 1)] },
  busy: { seconds: 0.5, notes: [beep(0, 0.25)] },
};

function sample({ start, seconds, hertz, level, decay }, time) {
  const age = time - start;
  const edge = Math.max(0, Math.min(1, age / EDGE_SECONDS, (seconds - age) / EDGE_SECONDS));
  return edge && edge * level * Math.exp(-decay * age) * Math.sin(2 * Math.PI * hertz * age);
}

/** One channel of 16 bits. */
function wav({ seconds, notes }) {
  const count = seconds * RATE;
  const file = Buffer.alloc(44 + 2 * count);
  file.write('RIFF____WAVEfmt ____________________data');
  const words = { 4: file.length - 8, 16: 16, 24: RATE, 28: 2 * RATE, 40: 2 * count };
  const halfWords = { 20: 1, 22: 1, 32: 2, 34: 16 };
  for (const [at, value] of Object.entries(words)) file.writeUInt32LE(value, Number(at));
  for (const [at, value] of Object.entries(halfWords)) file.writeUInt16LE(value, Number(at));
  for (let at = 0; at < count; at++) {
    const sum = notes.reduce((total, note) => total + sample(note, at / RATE), 0);
    file.writeInt16LE(Math.round(sum * 32_767), 44 + 2 * at);
  }
  return file;
}

for (const [name, tone] of Object.entries(TONES))
  writeFileSync(path.join(ROOT, 'platform/calls/tones', `${name}.wav`), wav(tone));
