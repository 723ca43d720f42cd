import type { ReactNode } from 'react';
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { drag } from '../../../testing/drag';
import { turnOnHighContrast } from '../../../testing/highContrast';
import { render } from '../../testing';
import { ProgressControl } from './ProgressControl';
import { formatPlaybackTime, StableDurationLabel } from './StableDurationLabel';
import { WaveProgressBar } from './WaveProgressBar';

const MIDDLE = 110;
const draw = (width: number, ui: ReactNode) =>
  render(
    <View style={{ height: 20, justifyContent: 'center', left: 20, position: 'absolute', top: 100, width }}>
      {ui}
    </View>,
  );
const widthOf = (element?: Element | null) => element?.getBoundingClientRect().width;

function rightToLeft() {
  document.dir = 'rtl';
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
}

test.each([
  [undefined, '00:00'],
  [45_900, '00:45'],
  [3_599_000, '59:59'],
  [3_723_000, '01:02:03'],
])('%s ms read as %s', (ms, text) => expect(formatPlaybackTime(ms)).toBe(text));

test('a label takes its width from the reserve alone', () => {
  const label = (text: string) => <StableDurationLabel label={text} reserveLabel="00:10" />;
  draw(300, <View style={{ flexDirection: 'row' }}>{label('0:0:00:09')}</View>);
  const reserve = page.getByText('00:10').element();
  expect(widthOf(reserve.parentElement)).toBe(widthOf(reserve));
});

test('from right to left the thumb begins at the right', () => {
  rightToLeft();
  draw(200, <WaveProgressBar onEndDrag={() => {}} progress={0} waveformData={[0.5, 1]} />);
  const bar = page.getByTestId('wave-progress-bar').element();
  expect(bar.lastElementChild?.getBoundingClientRect().right).toBe(bar.getBoundingClientRect().right);
});

test("in a system's high contrast one still sees how far a sound has played", async () => {
  await turnOnHighContrast();
  draw(
    200,
    <>
      <ProgressControl isPlaying progress={0.5} />
      <WaveProgressBar progress={0.5} waveformData={[0.5]} />
    </>,
  );
  const track = page.getByRole('progressbar').element();
  const [wave, played] = page.getByTestId('wave-progress-bar').element().children;
  const bars = [wave?.firstElementChild, played?.firstElementChild?.firstElementChild];
  for (const part of [track, track.firstElementChild, ...bars])
    expect(getComputedStyle(part!).backgroundColor).not.toContain('255, 255, 255');
});

describe('the plain track', () => {
  test.each([
    ['mouse', 'ltr', 70, 0.25],
    ['finger', 'ltr', 300, 1],
    ['finger', 'rtl', 70, 0.75],
  ] as const)('a %s (%s) seeks to where it is let go, and only then', async (pointer, dir, x, expected) => {
    if (dir === 'rtl') rightToLeft();
    const handlers = { onEndDrag: vi.fn(), onStartDrag: vi.fn() };
    draw(200, <ProgressControl expandedTouchArea isPlaying progress={0.5} {...handlers} />);
    const filled = page.getByRole('slider').element().firstElementChild;
    await expect.poll(() => widthOf(filled)).toBe(100);

    await drag(pointer, [150, MIDDLE - 10], [x, MIDDLE - 10], async () => {
      await expect.poll(() => widthOf(filled)).toBeCloseTo(200 * expected, -0.5);
      expect(handlers.onStartDrag.mock.calls).toEqual([[0.5]]);
      expect(handlers.onEndDrag).not.toHaveBeenCalled();
    });
    await expect.poll(() => handlers.onEndDrag.mock.calls).toEqual([[expect.closeTo(expected, 1)]]);
  });

  test('without a seek it only shows', async () => {
    const onStartDrag = vi.fn();
    draw(200, <ProgressControl isPlaying={false} onStartDrag={onStartDrag} progress={0.456} />);
    await drag('mouse', [150, MIDDLE], [70, MIDDLE]);
    await expect.element(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '46');
    expect(onStartDrag).not.toHaveBeenCalled();
  });
});

describe('the waveform', () => {
  const bars = () => [...page.getByTestId('wave-progress-bar').element().children[0]!.children];

  test.each([
    [320, 80],
    [60, 15],
  ])('%i points hold %i bars', async (width, count) => {
    draw(width, <WaveProgressBar progress={0} waveformData={[0.05, 1.5]} />);
    await expect.poll(() => bars().length).toBe(count);
    expect([bars()[0]?.clientHeight, bars().at(-1)?.clientHeight]).toEqual([2, 30]);
  });

  test.each([
    ['ltr', 83, 0.75],
    ['ltr', -190, 0],
    ['rtl', -83, 0.75],
  ])('a drag (%s) by %i points moves the progress by its travel', async (dir, travel, expected) => {
    if (dir === 'rtl') rightToLeft();
    const handlers = { onEndDrag: vi.fn(), onProgressDrag: vi.fn(), onStartDrag: vi.fn() };
    draw(320, <WaveProgressBar progress={0.5} waveformData={[0.5]} {...handlers} />);
    await expect.poll(() => bars().length).toBe(80);
    await drag('mouse', [250, MIDDLE], [250 + travel, MIDDLE]);
    await expect.poll(() => handlers.onEndDrag.mock.calls).toEqual([[expect.closeTo(expected, 1)]]);
    expect(handlers.onStartDrag.mock.calls).toEqual([[0.5]]);
    expect(handlers.onProgressDrag.mock.lastCall).toEqual(handlers.onEndDrag.mock.lastCall);
  });
});
