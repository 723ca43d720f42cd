/*
 * Checks the gallery's layout as plain numbers, without drawing anything: the size of a single
 * photo, how several photos are grouped, which corners are rounder and which size is requested
 * from the image service. The inputs are attachments with recorded sizes, and a fixed pixel ratio
 * makes the requested sizes the same on every screen.
 */
import { PixelRatio } from 'react-native';
import type { MessageAttachment } from '../../../clients/chat';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { buildGallery } from './buildGallery';
import { getGalleryImageBorderRadius } from './getGalleryImageBorderRadius';

const sizeConfig = {
  gridHeight: 192,
  gridWidth: 256,
  maxHeight: 192,
  maxWidth: 256,
  minHeight: 120,
  minWidth: 120,
};
/**
 * The address has its original height and width in `oh` and `ow`. Without both of them it is not
 * resized, as the last test shows.
 */
const STORED = 'https://circle.example/files/abc/a.jpg?oh=3000&ow=4000';

const photo = (width: number, height: number, image_url = STORED): MessageAttachment => ({
  image_url,
  original_height: height,
  original_width: width,
  type: 'image',
});
const layOut = (...images: MessageAttachment[]) => buildGallery({ images, sizeConfig });

/** For each tile: top start, top end, bottom start, bottom end. */
function cornersOf(images: MessageAttachment[], messageHasOnlyOneMedia = false) {
  const layout = layOut(...images);
  return layout.thumbnailGrid.flatMap((tiles, colIndex) =>
    tiles.map((_, rowIndex) => {
      const radii = getGalleryImageBorderRadius({
        colIndex,
        layout,
        messageHasOnlyOneMedia,
        rowIndex,
        sizeConfig,
      });
      return `${radii.borderTopStartRadius} ${radii.borderTopEndRadius} ${radii.borderBottomStartRadius} ${radii.borderBottomEndRadius}`;
    }),
  );
}

beforeEach(() => {
  // A tile 128 wide is therefore asked for at 128 × 3 = 384 pixels.
  vi.spyOn(PixelRatio, 'get').mockReturnValue(3);
});
afterEach(() => vi.restoreAllMocks());

// For 1250 × 1000 the width is first cut to 256, which would make the height 204.8. That is cut to
// 192, and the width follows as 192 × 1.25 = 240. Without a recorded size the photo takes the
// whole grid.
test.each([
  [4000, 3000, 256, 192],
  [1920, 1080, 256, 144],
  [1250, 1000, 240, 192],
  [1080, 1920, 120, 192],
  [9000, 100, 256, 120],
  [100, 100, 120, 120],
  [0, 0, 256, 192],
])('a photo of %i × %i takes %i × %i', (photoWidth, photoHeight, width, height) => {
  expect(layOut(photo(photoWidth, photoHeight))).toMatchObject({ height, width });
});

// The letters stand for the photos in the order given, and a bar parts the groups. In "rows c|ab"
// the third photo has the first row to itself.
test.each([
  [[1.5, 2], 'rows a|b'],
  [[0.5, 2], 'rows ba'],
  [[1, 0.5], 'rows ab'],
  [[0.75, 1.5, 2], 'rows c|ab'],
  [[1.5, 1.2, 1.5], 'rows a|bc'],
  [[0.75, 0.5, 1.5], 'columns b|ac'],
  [[2, 0.5, 1], 'columns b|ac'],
  [[1, 1, 1], 'columns a|bc'],
  [[1, 2, 1, 1, 3], 'rows ab|cd'],
])('the ratios %j stand in %s', (ratios, expected) => {
  // Each photo has one letter as its address, so the addresses in the layout spell out where the
  // photos went.
  const layout = layOut(...ratios.map((ratio, at) => photo(ratio * 1000, 1000, 'abcde'[at])));
  const groups = layout.thumbnailGrid.map((tiles) => tiles.map(({ url }) => url).join(''));
  expect(`${layout.invertedDirections ? 'rows' : 'columns'} ${groups.join('|')}`).toBe(expected);
});

test('only the outer corners are the rounder ones', () => {
  const square = photo(100, 100);
  expect(cornersOf([square, square, square, square])).toEqual([
    '12 8 8 8',
    '8 12 8 8',
    '8 8 12 8',
    '8 8 8 12',
  ]);
  // Three squares stand in columns. The first fills the left one and so has both of the block's
  // corners at the start.
  expect(cornersOf([square, square, square])).toEqual(['12 8 12 8', '8 12 8 8', '8 8 8 12']);
  expect(cornersOf([square])).toEqual(['12 12 12 12']);
  expect(cornersOf([photo(1080, 1920)])).toEqual(['8 8 8 8']);
  expect(cornersOf([photo(1080, 1920)], true)).toEqual(['8 8 0 0']);
});

// The ratios 0.75, 1 and 1.33 give columns, with the first photo at 128 × 192 and the others at
// 128 × 96. Times 3 that is 384 × 576 and 384 × 288. The small photo measures 100 + 100 = 200,
// less than 128 + 96 = 224, and keeps its address.
test('a large picture is asked for at the pixels of its tile, a small one and a video as they are', () => {
  const video = { ...photo(4000, 3000), asset_url: STORED, thumb_url: STORED, type: 'video' };
  expect(layOut(photo(3000, 4000), photo(100, 100), video).thumbnailGrid.flat()).toMatchObject([
    { url: `${STORED}&h=576&w=384&resize=crop` },
    { url: STORED },
    { thumb_url: `${STORED}&h=288&w=384&resize=crop`, url: STORED },
  ]);
});

test.each([
  [`${STORED}&w=1`, `${STORED}&w=384&resize=clip`],
  ['https://circle.example/files/abc/a.jpg?oh=3000', undefined],
  ['https://elsewhere.example/a.jpg?oh=3000&ow=4000', undefined],
  ['http://[/files/?oh=1&ow=1', undefined],
])('%s is resized to %s', (url, resized = url) => {
  // `undefined` in the table falls back to the address itself, meaning that it has to come back
  // unchanged.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(getResizedImageUrl({ url, width: '128' })).toBe(resized);
});
