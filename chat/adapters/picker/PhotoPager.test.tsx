/*
 * Checks how the pager joins its pages and how a restart meets a running load, on a library of
 * nine entries read three at a time.
 */
import { makePhotoLibrary } from '../../../clients/chat/testing';
import { givePhone } from '../../testing';
import { PhotoPager } from './PhotoPager';

const entriesOf = (pager: PhotoPager) => pager.state.getLatestValue().entries;

test('a photo that a newer one pushed into the next page shows once', async () => {
  const library = makePhotoLibrary(9);
  // Moves each cursor back by one, as a new photo would: the second page asks for '3', is read
  // from '2' and brings `2.jpg` again.
  givePhone({
    getPhotos: ({ after, first }) => library({ after: after && String(Number(after) - 1), first }),
  });
  const pager = new PhotoPager(3);
  await pager.loadMore();
  await pager.loadMore();
  expect(entriesOf(pager)).toMatchObject(
    ['0.jpg', '1.jpg', '2.jpg', '3.jpg', '4.mp4'].map((name) => ({ name })),
  );
});

test('a change of the selection waits for the running load, and keeps the entries that are the same', async () => {
  const getPhotos = vi.fn(makePhotoLibrary(9));
  givePhone({ getPhotos });
  const pager = new PhotoPager(3);
  await pager.loadMore();
  const [first] = entriesOf(pager);

  const loading = pager.loadMore();
  // The restart only leaves a note, and the extra `loadMore` returns at once. The running load
  // then starts the third call, without a cursor.
  await Promise.all([pager.restart(), pager.loadMore(), loading]);
  expect(getPhotos.mock.calls.map(([{ after }]) => after)).toEqual([undefined, '3', undefined]);
  expect(entriesOf(pager)).toHaveLength(3);
  expect(entriesOf(pager)[0]).toBe(first);
});
