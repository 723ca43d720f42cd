import { loadImage } from './browserMedia';
import { pictures } from './pictures';

test('the clear ground of a portrait turns white, not black', async () => {
  const canvas = Object.assign(document.createElement('canvas'), { height: 8, width: 8 });
  const square = await pictures.square(canvas.toDataURL('image/png'), 8, 0.9);
  const context = canvas.getContext('2d')!;
  context.drawImage(await loadImage(square), 0, 0);
  expect([...context.getImageData(4, 4, 1, 1).data]).toEqual([255, 255, 255, 255]);
});
