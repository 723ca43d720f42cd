/*
 * Checks the three sort presets on five participants who each stand out by one trait, and the
 * shortening of counts by humanize.
 */
import {
  type CallParticipant,
  defaultSortPreset,
  humanize,
  paginatedLayoutSortPreset,
  speakerLayoutSortPreset,
  TrackType,
  VisibilityState,
} from '..';

const { VISIBLE, UNKNOWN } = VisibilityState;

/**
 * The own fields are spread last and so override the shared defaults: "late" has joinOrder 9,
 * while "speaks" keeps 5.
 */
const people = (videoTrack: VisibilityState) =>
  (
    [
      { sessionId: 'late', joinOrder: 9 },
      { sessionId: 'early', joinOrder: 1 },
      { sessionId: 'speaks', isSpeaking: true },
      { sessionId: 'shares', publishedTracks: [TrackType.SCREEN_SHARE] },
      { sessionId: 'pinned', pin: { isLocalPin: true } },
    ] as const
  ).map(
    (fields) =>
      ({
        userId: 'u',
        joinOrder: 5,
        publishedTracks: [],
        viewportVisibilityState: { videoTrack, screenShareTrack: UNKNOWN },
        ...fields,
      }) as CallParticipant,
  );

// With everybody on screen the paginated preset moves only the pinned and the sharing one. The
// rest keep the given order, late before early.
test.each([
  ['default', defaultSortPreset, VISIBLE, 'pinned shares speaks early late'],
  ['speaker', speakerLayoutSortPreset, VISIBLE, 'shares pinned speaks early late'],
  ['paginated, off screen', paginatedLayoutSortPreset, UNKNOWN, 'pinned shares speaks early late'],
  ['paginated, on screen', paginatedLayoutSortPreset, VISIBLE, 'pinned shares late early speaks'],
])('the order: %s', (_name, preset, visibility, order) => {
  expect(
    people(visibility)
      .sort(preset)
      .map(({ sessionId }) => sessionId)
      .join(' '),
  ).toBe(order);
});

test('a count is shortened without ever being rounded up', () => {
  // 1290 would round to 1.3k and 999,999 to a million, so these two show the cutting.
  const counts = [0, 950, 1000, 1290, 12_900, 999_999, 1_200_000];
  expect(counts.map(humanize)).toEqual(['0', '950', '1k', '1.2k', '12k', '999k', '1.2M']);
});
