import sharp from 'sharp';
import type { SeededRandom } from '../../testing/seededRandom';

const FIRST_NAMES = 'Anna Ben Rose Otto Zoë Max Ann-Marie Leo Clara Paul Mia Sam Nora Felix Ida Tom'.split(
  ' ',
);
const LAST_NAMES = ['Berg', 'O’Neil', 'Lind', 'Castro', 'Weber'];
const GROUPS = [
  'Family',
  'Summer trip',
  'Cousins',
  'Sunday lunch',
  'Rose’s 80th 🎂',
  'Garden',
  'Recipes',
  'School run',
];

const LINES = [
  'Good morning!',
  'On my way, ten minutes.',
  'Who is coming on Sunday?',
  'I am!',
  'We’ll bring the salad.',
  'Did anyone see my blue scarf? I think I left it in the car.',
  'It’s on the hook by the door.',
  'Thank you ❤️',
  '👍',
  '😂😂',
  'The train is late again. Start without me and keep me a plate.',
  'Can someone pick Mia up at four?',
  'Yes',
  'Call me when you have a minute, nothing urgent.',
  'The doctor says everything looks **fine**.',
  'Shopping list:\n- milk\n- eggs\n- apples\n- something for the cat',
  'Here is the recipe: https://example.org/apple-cake',
  'We walked all the way round the lake today. The children found a frog and named it Gerald, and we only got home after dark. Everyone is asleep already.',
  'Sleep well, all of you.',
  'Oh no!',
  'That’s wonderful news.',
  'What time should we be there?',
  'Around six. Bring a jacket, we’re sitting outside.',
];

export const REACTIONS = ['like', 'love', 'haha', 'wow'];

const numbered = (name: string, round: number) => (round === 0 ? name : `${name} ${round + 1}`);

// The two lists' lengths share no factor, so every pair comes up once before any comes twice.
export const personName = (index: number) =>
  numbered(
    `${FIRST_NAMES[index % FIRST_NAMES.length]} ${LAST_NAMES[index % LAST_NAMES.length]}`,
    Math.floor(index / (FIRST_NAMES.length * LAST_NAMES.length)),
  );

export const groupName = (index: number) =>
  numbered(GROUPS[index % GROUPS.length] ?? '', Math.floor(index / GROUPS.length));

export const someLine = (random: SeededRandom) => random.pick(LINES);

/** Hills under a sky, upright or on its side. */
export function somePhoto(random: SeededRandom): Promise<Buffer> {
  const [width, height] = random.chance(0.6) ? [1600, 1200] : [1200, 1600];
  const sky = [90 + random.below(160), 120 + random.below(80), 140 + random.below(110)];
  const hills = [30 + random.below(80), 80 + random.below(70), 40 + random.below(40)];
  const shift = random.below(600);
  const pixels = Buffer.alloc(width * height * 3);
  for (let x = 0; x < width; x++) {
    const horizon = height * (0.6 + 0.08 * Math.sin((x + shift) / 220));
    for (let y = 0; y < height; y++) {
      const color = y < horizon ? sky : hills;
      for (let part = 0; part < 3; part++) {
        pixels[(y * width + x) * 3 + part] = (color[part] ?? 0) * (0.7 + (0.3 * y) / height);
      }
    }
  }
  return sharp(pixels, { raw: { width, height, channels: 3 } })
    .jpeg()
    .toBuffer();
}
