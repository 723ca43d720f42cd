/*
 * Renders the hook once with a mixed list and expects the full set of groups, with an empty array
 * where nothing fits.
 */
import { makeAttachment } from '../../../clients/chat/testing';
import { renderHook } from '../../testing';
import { useGroupedAttachments } from './useGroupedAttachments';

test('each attachment stands in one group, in its order, and a link in none', () => {
  const { file, image, link, video } = makeAttachment;
  const [first, second, film, form] = [image({ seed: 1 }), image({ seed: 2 }), video(), file()];
  // The link and the film stand between the two images, which must still come out in their order.
  const attachments = [first, link(), film, second, form];
  expect(renderHook(() => useGroupedAttachments(attachments)).result.current).toEqual({
    audios: [],
    files: [form],
    giphys: [],
    images: [first, second],
    videos: [film],
    voiceRecordings: [],
  });
});
