import { FIRST_PACE, nextPace, shareOf } from './pace';
import { withSoundSentAgain } from './soundAgain';

type Look = { roomKbps?: number; roundTripSeconds: number; loss?: number };

const GOOD: Look = { roomKbps: 2000, roundTripSeconds: 0.02 };
const FULL: Look = { roomKbps: 130, roundTripSeconds: 1, loss: 0.1 };
/** With sound and the smallest picture. */
const NARROW: Look = { roomKbps: 130, roundTripSeconds: 0.5 };

const looks = (count: number, look: Look) => Array<Look>(count).fill(look);

/** What is sent of the picture, on a line that began well: each share with the looks for which it lasts. */
function sharesOn(line: Look[]) {
  let pace = nextPace(FIRST_PACE, { loss: 0, ...GOOD });
  const shares: [string, number][] = [];
  for (const look of line) {
    pace = nextPace(pace, { loss: 0, ...look });
    const share = shareOf(pace).share.replace('asking', 'least');
    if (shares.at(-1)?.[0] === share) shares.at(-1)![1] += 1;
    else shares.push([share, 1]);
  }
  return shares;
}

test('on a line that is too narrow, the picture rests and then stays small', () => {
  expect(sharesOn([...looks(5, FULL), ...looks(30, NARROW)])).toEqual([
    ['all', 2],
    ['none', 10],
    ['least', 23],
  ]);
});

test('where even the smallest is too much it rests for longer each time', () => {
  const rests = sharesOn(looks(99, FULL)).filter(([share]) => share === 'none');
  expect(rests.slice(0, 4).map(([, length]) => length)).toEqual([10, 20, 20, 20]);
});

test.each([
  ['is good', GOOD],
  ['is merely long', { ...GOOD, roundTripSeconds: 0.9 }],
  ['carries a modest picture', { roomKbps: 300, roundTripSeconds: 0.1 }],
  ['loses packets and is not full', { roomKbps: 140, roundTripSeconds: 0.02, loss: 0.1 }],
  ['is full at the other phone, in a browser that tells no room', { roundTripSeconds: 1 }],
])('the whole picture is sent on a line that %s', (_what, look) => {
  expect(sharesOn(looks(200, look))).toEqual([['all', 200]]);
});

test.each([
  ['narrow', [...looks(5, FULL), ...looks(20, NARROW), GOOD]],
  ['modest', [...looks(30, { ...GOOD, roomKbps: 210 }), { ...GOOD, roomKbps: 400 }]],
])('once a %s line is better, the whole picture comes after one breath', (_what, line) => {
  expect(sharesOn([...line, ...looks(50, GOOD)]).slice(-2)).toEqual([
    ['none', 3],
    ['all', 48],
  ]);
});

test('a small picture makes the browser look for more room, and grows as soon as there is some', () => {
  let pace = FIRST_PACE;
  const after = (line: Look[]) =>
    line.map((look) => {
      pace = nextPace(pace, { loss: 0, ...look });
      return shareOf(pace).share;
    });
  const whileNarrow = after([GOOD, ...looks(3, FULL), ...looks(25, NARROW)]);
  expect(whileNarrow.filter((share) => share === 'asking')).toHaveLength(3);
  expect(after(looks(5, { ...GOOD, roomKbps: 400 }))).toEqual(['none', 'none', 'none', 'all', 'all']);
});

test('a second breath follows while the browser still finds more room', () => {
  const finding = [...looks(10, { ...GOOD, roomKbps: 350 }), ...looks(20, GOOD)];
  expect(
    sharesOn([...looks(5, FULL), ...looks(20, NARROW), { ...GOOD, roomKbps: 140 }, ...finding]).slice(-4),
  ).toEqual([
    ['none', 3],
    ['all', 5],
    ['none', 3],
    ['all', 20],
  ]);
});

test('a room that rises and falls by half, as browsers guess it, brings no stutter', () => {
  const guesses = Array.from({ length: 200 }, (_, at) => ({ ...GOOD, roomKbps: 150 + (at % 20) * 5 }));
  expect(sharesOn(guesses)).toEqual([['all', 200]]);
});

test('sound is asked for again in whatever order the other phone describes it', () => {
  const described = 'a=rtpmap:111 opus/48000/2\r\na=rtpmap:9 G722/8000\r\na=rtpmap:96 VP8/90000\r\n';
  expect(withSoundSentAgain(described)).toBe(described.replace('/2\r\n', '/2\r\na=rtcp-fb:111 nack\r\n'));
});
