import { afterSilence, FIRST_PACE, isTooSmall, nextPace, shareOf } from './pace';
import { withSoundSentAgain } from './soundAgain';

type Look = { roomKbps?: number; roundTripSeconds: number; loss?: number };

const GOOD: Look = { roomKbps: 2000, roundTripSeconds: 0.02 };
const FULL: Look = { roomKbps: 130, roundTripSeconds: 1, loss: 0.1 };
/** With sound and the smallest picture. */
const NARROW: Look = { roomKbps: 130, roundTripSeconds: 0.5 };

const looks = (count: number, look: Look) => Array<Look>(count).fill(look);

const step = (pace: typeof FIRST_PACE, look: Look) => nextPace(pace, { loss: 0, ...look });

/** What is sent of the picture, on a line that began well: each share with the looks for which it lasts. */
function sharesOn(line: Look[]) {
  let pace = step(FIRST_PACE, GOOD);
  const shares: [string, number][] = [];
  for (const look of line) {
    pace = step(pace, look);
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
  ['loses packets and is not full', { ...GOOD, loss: 0.1 }],
  ['is full at the other phone, in a browser that tells no room', { roundTripSeconds: 1 }],
])('the whole picture is sent on a line that %s', (_what, look) => {
  expect(sharesOn(looks(200, look))).toEqual([['all', 200]]);
});

test('once a narrow line is better, the whole picture comes after one breath', () => {
  expect(sharesOn([...looks(5, FULL), ...looks(20, NARROW), ...looks(50, GOOD)]).slice(-2)).toEqual([
    ['none', 3],
    ['all', 47],
  ]);
});

test('on a poor line the picture is faint at times, so that the browser looks for more room', () => {
  const poor = { roomKbps: 250, roundTripSeconds: 0.1 };
  expect(sharesOn([...looks(24, poor), ...looks(50, GOOD)])).toEqual([
    ['all', 6],
    ['faint', 4],
    ['all', 8],
    ['faint', 4],
    ['all', 52],
  ]);
});

test.each([
  [
    'after a poor line',
    (pace: typeof FIRST_PACE) => looks(14, { ...GOOD, roomKbps: 200 }).reduce(step, pace),
  ],
  ['after a silence', afterSilence],
])('%s a picture that is still small begins anew, once', (_what, spoil) => {
  let pace = spoil(step(FIRST_PACE, GOOD));
  const anew = looks(40, GOOD).filter((look) => {
    pace = step(pace, look);
    return isTooSmall(pace, { lines: 180, roomKbps: look.roomKbps });
  });
  expect(anew).toHaveLength(1);
});

test('a small picture makes the browser look for more room, and grows as soon as there is some', () => {
  let pace = FIRST_PACE;
  const after = (line: Look[]) =>
    line.map((look) => {
      pace = step(pace, look);
      return shareOf(pace).share;
    });
  const whileNarrow = after([GOOD, ...looks(3, FULL), ...looks(25, NARROW)]);
  expect(whileNarrow.filter((share) => share === 'asking')).toHaveLength(3);
  expect(after(looks(5, { ...GOOD, roomKbps: 400 }))).toEqual(['none', 'none', 'none', 'all', 'all']);
});

test('sound is asked for again in whatever order the other phone describes it', () => {
  const described = 'a=rtpmap:111 opus/48000/2\r\na=rtpmap:9 G722/8000\r\na=rtpmap:96 VP8/90000\r\n';
  expect(withSoundSentAgain(described)).toBe(described.replace('/2\r\n', '/2\r\na=rtcp-fb:111 nack\r\n'));
});
