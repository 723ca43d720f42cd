/*
 * Writes one second of moving, noisy video to a file and gives the browser argument that plays it
 * in place of a camera. The file is drawn only when it isn't there yet, so a change to the drawing
 * shows only after the old file is deleted.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from '../../scripts/run.mjs';

const [WIDTH, HEIGHT, FRAMES] = [1280, 720, 30];
const FILE = path.join(ROOT, 'out', 'bench', 'camera.y4m');

function drawFrame(number: number) {
  // Brightness takes a byte for each pixel and the two colour planes half as much again, 1,382,400
  // bytes in all. The loop fills only the first part, and 128 leaves the rest grey.
  const picture = Buffer.alloc(WIDTH * HEIGHT * 1.5, 128);
  // One whole swing in 30 frames, so that the last leads back into the first when the file starts
  // again.
  const sway = 20 * Math.sin((number / FRAMES) * 2 * Math.PI);
  for (let at = 0; at < WIDTH * HEIGHT; at++) {
    const [x, y] = [(at % WIDTH) + sway, Math.floor(at / WIDTH)];
    picture[at] = 120 + 60 * Math.sin(x / 23 + Math.sin(y / 31) * 3) * Math.cos(y / 17) + Math.random() * 6;
  }
  return Buffer.concat([Buffer.from('FRAME\n'), picture]);
}

/** Chromium's argument for a swaying, grainy picture. Its own made-up camera compresses to almost nothing. */
export function busyCamera() {
  if (!existsSync(FILE)) {
    const head = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F${FRAMES}:1 Ip A1:1 C420jpeg\n`);
    mkdirSync(path.dirname(FILE), { recursive: true });
    writeFileSync(FILE, Buffer.concat([head, ...Array.from({ length: FRAMES }, (_, at) => drawFrame(at))]));
  }
  return `--use-file-for-fake-video-capture=${FILE}`;
}
