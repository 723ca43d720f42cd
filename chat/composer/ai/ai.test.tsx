/*
 * Runs the composer in a browser and sets the AI state of its channel through the test service.
 * The tests follow what the user then sees: the indicator's text, the stop button in place of the
 * send button, and the notice when stopping fails.
 */
import { page } from 'vitest/browser';
import { slowHand } from '../../../testing/slowHand';
import { renderHook } from '../../testing';
import { box, renderComposer } from '../testing/renderComposer';
import { AITypingIndicatorView } from './AITypingIndicatorView';
import { useAIState } from './useAIState';

const stop = page.getByRole('button', { name: 'Stop the answer' });
const send = page.getByTestId('send-button');
/**
 * Puts the indicator into one of the composer's slots, as an app would have to do itself.
 */
const components = { MessageComposerTrailingView: AITypingIndicatorView };

test('while an AI answers, that is shown and the send button stops it', async () => {
  const { cid, notices, service } = await renderComposer({ components });
  service.setAIState(cid, 'thinking');
  await expect.element(page.getByText('Thinking...')).toBeVisible();
  // Announcing has not been turned on in this test, so the text must not sit in a live region.
  expect(page.getByText('Thinking...').element().closest('[aria-live]')).toBeNull();
  service.setAIState(cid, 'generating');
  await expect.element(page.getByText('Generating...')).toBeVisible();
  expect(send.query()).toBeNull();

  // The first press fails and must leave the stop button in place, or the second press would find
  // nothing to click. After `mend` the same button works and the send button returns.
  const mend = service.fail('stopAIResponse');
  await stop.click();
  await expect.poll(notices).toEqual(['The answer could not be stopped. Please try again.']);
  mend();
  await stop.click();
  await expect.element(send).toBeVisible();
  expect(page.getByText('Generating...').query()).toBeNull();
});

test('a second tap on Stop does not send what is half written', async () => {
  const { cid, service } = await renderComposer();
  await box.fill('Half a th');
  service.setAIState(cid, 'generating');
  await expect.element(stop).toBeVisible();
  const tap = slowHand();
  // `tap` hands back where it pressed, so that the next tap lands on the same spot, where the send
  // button now is.
  const place = await tap(stop);
  await expect.element(send).toBeVisible();
  await tap(place, 600);
  // Sending would have emptied the box, so the text still being there shows that nothing was sent.
  await expect.element(box).toHaveValue('Half a th');
});

test('an app can do without the stop button, and have the state spoken', async () => {
  const { cid, service } = await renderComposer({
    components: { ...components, StopMessageStreamingButton: null },
    overlay: { accessibility: { announceTypingIndicator: true, enabled: true } },
  });
  service.setAIState(cid, 'thinking');
  // Once where it is shown, and once from the announcer.
  const spoken = () =>
    page
      .getByText('Thinking...')
      .elements()
      .filter((each) => each.closest('[aria-live]'));
  await expect.poll(spoken).toHaveLength(2);
  // With `null` in the registry the send button stays, although the AI is thinking.
  await expect.element(send).toBeVisible();
});

test('without a channel the AI is idle', () => {
  expect(renderHook(() => useAIState()).result.current).toEqual({ aiState: 'idle' });
});
