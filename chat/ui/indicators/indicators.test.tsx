/*
 * Checks the indicators in a real browser: the texts for each list type, what a press on an error
 * does, the timing of the dots and the theme's power to stop an animation. The animation tests
 * read the browser's own animation objects and computed styles instead of waiting for frames to
 * pass by.
 */
import { page } from 'vitest/browser';
import { render } from '../../testing';
import { EmptyStateIndicator } from './EmptyStateIndicator';
import { LoadingDots } from './LoadingDots';
import { LoadingErrorIndicator } from './LoadingErrorIndicator';
import { LoadingIndicator } from './LoadingIndicator';
import { Spinner } from './Spinner';

// Each row holds a type and then the texts of the empty, loading and error indicators, in the
// order in which the test renders them. An empty string stands for the spinner without text.
test.each([
  ['channel', 'No conversations yet', 'Loading channels...', 'Error loading channel list...⟳'],
  ['message', 'No chats here yet…', 'Loading messages...', 'Error loading messages for this channel...'],
  ['thread', 'No items exist', 'Loading...', 'Error loading replies...'],
  ['threads', 'Reply to a message to start a thread', '', 'Error loading'],
] as const)('a list of the type "%s" has its texts', (listType, ...texts) => {
  const shown = [EmptyStateIndicator, LoadingIndicator, LoadingErrorIndicator].map(
    (Indicator) => render(<Indicator key={listType} listType={listType} />).host.textContent,
  );
  expect(shown).toEqual(texts);
});

// The second render has no list type, so its press lands on a plain view although `retry` is
// given. One call with no arguments must remain.
test('a press on the error of a known list retries; any other error is an alert', async () => {
  const retry = vi.fn();
  const { rerender } = render(<LoadingErrorIndicator listType="channel" retry={retry} />);
  await page.getByRole('button').click();
  rerender(<LoadingErrorIndicator retry={retry} />);
  await page.getByRole('alert').click();
  expect(retry.mock.calls).toEqual([[]]);
});

test('the pulse runs from the first dot to the last', async () => {
  const { host } = render(<LoadingDots />);
  // Asked afresh each time, because the animations start some time after the render.
  const waves = () => host.getAnimations({ subtree: true });
  await expect.poll(() => waves().length).toBe(3);

  // Gives the index of the first dot at full opacity, or -1 if there is none. Each wave is moved
  // to the same time before its dot is read.
  const brightestAt = (time: number) =>
    waves().findIndex((wave) => {
      wave.currentTime = time;
      return getComputedStyle((wave.effect as KeyframeEffect).target!).opacity === '1';
    });
  // With three dots and a period of 1500 the offsets are 1000, 500 and 0. At 500 the first dot has
  // run 1500, a full wave, and is bright again; the others follow at 1000 and 1500, and at 2000
  // the first has its turn once more.
  expect([500, 1000, 1500, 2000].map(brightestAt)).toEqual([0, 1, 2, 0]);
});

test('an opacity or a transform in the theme wins over the animation', async () => {
  const style = { loadingDots: { loadingDot: { opacity: 0.25 } }, spinner: { transform: [{ scale: 2 }] } };
  const { host } = render(
    <>
      <LoadingDots numberOfDots={1} />
      <Spinner />
    </>,
    { overlay: { value: { style } } },
  );
  // Leaves the browser a frame, so that the check for no animations is not made too early.
  await new Promise(requestAnimationFrame);

  const looks = [...host.querySelectorAll('div')].map((box) => getComputedStyle(box));
  expect(host.getAnimations({ subtree: true })).toEqual([]);
  expect(looks.map(({ opacity }) => opacity)).toContain('0.25');
  expect(looks.map(({ transform }) => transform)).toContain('matrix(2, 0, 0, 2, 0, 0)');
});
