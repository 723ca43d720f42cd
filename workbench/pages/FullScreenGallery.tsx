/*
 * Shows messages whose photos and videos can be opened in the gallery: one with 200 photos, and
 * one that mixes a photo, a playable video and a video with an empty data address.
 */
import { makeAttachment } from '../../clients/chat/testing';
import { MessageStates, type Row } from '../MessageStates';

const { image, video } = makeAttachment;

const RATIOS = [1.5, 0.75, 3, 0.3, 1];
/**
 * The ratios repeat after five photos: seed 0 is 1500 wide and 1000 high, seed 3 is 300 wide, and
 * seed 5 is 1500 wide again.
 */
const photos = (length: number) =>
  Array.from({ length }, (_, seed) => image({ height: 1000, seed, width: 1000 * (RATIOS[seed % 5] ?? 1) }));
const steps = video({
  asset_url: new URL('../../testing/steps.webm', import.meta.url).href,
  custom: { mime_type: 'video/webm' },
});

const STATES: Record<string, Row[]> = {
  'Press a tile: 200 photos': [{ attachments: photos(200), text: '' }],
  'A photo, a video, and one that cannot be shown': [
    { attachments: [...photos(1), steps, video({ asset_url: 'data:,' })], text: '' },
  ],
};

export default function FullScreenGallery() {
  return <MessageStates states={STATES} />;
}
