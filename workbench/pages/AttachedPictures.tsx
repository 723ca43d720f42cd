/*
 * Shows pictures and videos in messages, from a single one to more than four, in varied
 * proportions and also while loading, failed or uploading. An override of the image component
 * holds one picture back, and standing uploads keep the last state from moving on.
 */
import { Image, type ImageProps, type ImageURISource } from 'react-native';
import { WithComponents } from '../../chat';
import { makeAttachment, makeLocalAttachment, people } from '../../clients/chat/testing';
import { MessageStates, onBothSides, type Row } from '../MessageStates';
import { useStandingUploads } from '../useStandingUploads';

const { image, video } = makeAttachment;

/**
 * Each ratio is width to height, with the height fixed at 1000: 0.75 gives 750 by 1000 and 2 gives
 * 2000 by 1000. The position serves as the seed, so pictures within one message get different
 * seeds.
 */
const photos = (...ratios: number[]) =>
  ratios.map((ratio, seed) => image({ height: 1000, seed, width: ratio * 1000 }));
/**
 * The same two objects go into `UPLOADS` and into the `Uploading` message, which ties the standing
 * uploads to what is shown.
 */
const [running, waiting] = [makeLocalAttachment('uploading'), makeLocalAttachment('uploading')];
const UPLOADS: Parameters<typeof useStandingUploads>[0] = [[running, 60], [waiting]];
const VIDEOS = [video(), video({ thumb_url: undefined })];
const SLOW = 'https://files.example/slow.jpg';
/**
 * For the slow picture no image is rendered at all, so neither success nor failure is ever
 * reported and the loading state stays, with no request made. All other pictures go to the usual
 * `Image`.
 */
const NEVER_LOADING = {
  ImageComponent: (props: ImageProps) =>
    (props.source as ImageURISource).uri === SLOW ? null : <Image {...props} />,
};

/**
 * The ratios mix upright and wide pictures because the layout of two or three may depend on their
 * shapes. In `Loading, and failed`, the second address holds no picture and so fails at once.
 */
const STATES: Record<string, Row[]> = {
  One: onBothSides({ attachments: photos(16 / 9) }, { attachments: photos(9 / 16) }),
  'With a text': onBothSides({ attachments: photos(0.75), text: 'The view from our window this morning' }),
  Two: [...onBothSides({ attachments: photos(1.5, 2) }), { attachments: photos(0.75, 1.5), text: '' }],
  Three: [
    { attachments: photos(0.75, 1.5, 2), text: '' },
    { attachments: photos(0.5, 0.75, 1.5), text: 'At the lake', user: people.anna },
  ],
  'More than four': onBothSides({ attachments: photos(1, 1, 1, 1, 1, 1, 1) }),
  'Videos with and without a still': onBothSides({ attachments: VIDEOS }),
  'Loading, and failed': onBothSides({
    attachments: [image({ image_url: SLOW }), image({ image_url: 'data:,' })],
  }),
  Uploading: [{ attachments: [running, waiting], status: 'sending', text: '', user: people.anna }],
};

export default function AttachedPictures() {
  useStandingUploads(UPLOADS);
  return (
    <WithComponents overrides={NEVER_LOADING}>
      <MessageStates states={STATES} />
    </WithComponents>
  );
}
