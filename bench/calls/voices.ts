import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from '../../scripts/run.mjs';

/** Debian's package espeak-ng. */
export const HAS_SPEECH = !spawnSync('espeak-ng', ['--version']).error;

const TEXT = `The train leaves at ten past four, and we shall be with you for supper. Shall I bring the cake,
  or has your brother been to the baker's already? The little one has lost her first tooth, and is very proud of it.`;

/** Chromium's argument for a microphone that hears someone talk. Two who said the same would be taken for an echo. */
export function talking(voice: 'en+m3' | 'en+f2') {
  const file = path.join(ROOT, 'out', 'bench', `${voice}.wav`);
  mkdirSync(path.dirname(file), { recursive: true });
  if (!existsSync(file)) spawnSync('espeak-ng', ['-v', voice, '-w', file, TEXT]);
  return `--use-file-for-fake-audio-capture=${file}`;
}
