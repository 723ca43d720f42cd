/*
 * Checks how a message's attachments are sorted into groups, with emphasis on their order, because
 * the same kinds give other results when swapped. Each attachment carries its kind's name as text,
 * so expectations read as lists of names.
 */
import { expect, test } from 'vitest';
import { makeAttachment } from '../../../clients/chat/testing';
import { groupAttachments } from './messageContent';

/**
 * `blankPicture` has no address to show, and `videoLink` has a scrape address, which keeps it out
 * of the playable videos.
 */
const KINDS = {
  blankPicture: { type: 'image' },
  card: { type: 'giphy' },
  file: makeAttachment.file(),
  link: makeAttachment.link(),
  picture: makeAttachment.image(),
  video: makeAttachment.video(),
  videoLink: makeAttachment.video({ og_scrape_url: 'https://films.example' }),
  voice: makeAttachment.voiceRecording(),
};
type Kind = keyof typeof KINDS;

/**
 * Empty groups are dropped, so a group missing from an expected value means that it must be empty.
 */
function group(kinds: Kind[], canPlayVideos = true) {
  const groups = groupAttachments(
    kinds.map((kind) => ({ ...KINDS[kind], text: kind })),
    canPlayVideos,
  );
  const filled = Object.entries(groups).filter(([, list]) => list.length);
  return Object.fromEntries(
    filled.map(([name, list]) => [name, list.map(({ text }: { text?: string }) => text)]),
  );
}

// A card survives a later voice recording but not a later file, and a card that follows a
// recording is left out. The last row shows that a picture without an address neither appears nor
// pushes the card away.
test.each<[Kind[], Record<string, Kind[]>]>([
  [['picture', 'video', 'file', 'link'], { files: ['file', 'link'], images: ['picture'], videos: ['video'] }],
  [['card', 'voice'], { files: ['voice'], otherAttachments: ['card'] }],
  [['card', 'link'], { files: ['link'], otherAttachments: ['card'] }],
  [['card', 'file'], { files: ['file'] }],
  [['card', 'picture'], { images: ['picture'] }],
  [['voice', 'card'], { files: ['voice'] }],
  [['card', 'blankPicture', 'videoLink'], { otherAttachments: ['card', 'videoLink'] }],
])('%j are grouped as %j', (kinds, expected) => {
  expect(group(kinds)).toEqual(expected);
});

// Calls the function directly, because the helper's name lists would hide the added `image_url`.
test('a video carries the address to play, and is a file where nothing can play it', () => {
  const { video } = KINDS;
  expect(groupAttachments([video], true).videos).toEqual([{ ...video, image_url: video.asset_url }]);
  expect(group(['video'], false)).toEqual({ files: ['video'] });
});
