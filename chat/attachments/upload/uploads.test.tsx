/*
 * Checks how an upload is shown while it runs and just after it ends. The first test sends a file
 * through the client and reads its card; the others feed upload states straight to the hook, with
 * the timers under the test's control.
 */
import { useLayoutEffect } from 'react';
import { page } from 'vitest/browser';
import { makeLocalAttachment, makeMessage, people } from '../../../clients/chat/testing';
import { usePendingAttachmentUpload } from '../../composer/progress/usePendingAttachmentUpload';
import { connectClient, renderHook, renderMessage } from '../../testing';

afterEach(() => vi.useRealTimers());

test('the card of a file counts up while it is sent, then shows its size, and never changes height', async () => {
  const local = makeLocalAttachment('pending', {
    name: 'Tickets.pdf',
    size: 2_500_000,
    type: 'application/pdf',
  });
  const message = makeMessage({ attachments: [local], text: '', user: people.anna });
  const { client, service } = await renderMessage({ groupStyles: ['single'], message });
  const card = page.getByTestId('file-attachment');
  // Measured before the upload starts, to be compared with the height while the progress line is
  // shown.
  const { height } = card.element().getBoundingClientRect();

  const release = service.hold('upload');
  const uploaded = client.uploadManager.upload(local);
  await expect.element(card).toHaveTextContent('0.0 MB / 2.5 MB');
  // Waits for the request to reach the service; before that, the optional call below would do
  // nothing.
  await expect.poll(() => service.uploads).toHaveLength(1);
  service.uploads[0]?.progress(40);
  // 40 percent of 2.5 MB.
  await expect.element(card).toHaveTextContent('1.0 MB / 2.5 MB');
  expect(card.element().getBoundingClientRect().height).toBe(height);

  release();
  await uploaded;
  await expect.element(card).toHaveTextContent(/^Tickets\.pdf2\.5 MB$/);
});

describe('following an upload', () => {
  async function follow() {
    const { client } = await connectClient();
    const view = renderHook((id: string) => usePendingAttachmentUpload(id), { client, initialProps: 'a' });
    // Faked after connecting and rendering, and limited to the two timeout functions, so the rest
    // of the clock runs on.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    return {
      ...view,
      /** What the view shows now. */
      status(id = 'a') {
        // Renders again so that the hook's latest value is read, and can switch to another id on
        // the way.
        view.rerender(id);
        return view.result.current.isUploading && view.result.current.uploadProgress;
      },
      report: (uploads: Record<string, { uploadProgress?: number }>) =>
        client.uploadManager.state.next({ uploads }),
    };
  }

  test.each([
    [95, 100],
    [60, false],
    [undefined, false],
  ])('one that ends at %s shows as %s for 350 ms', async (uploadProgress, held) => {
    const { report, status } = await follow();
    report({ a: { uploadProgress } });
    report({});
    vi.advanceTimersByTime(349);
    // News of another upload must not cut the hold short.
    report({ other: {} });
    expect(status()).toBe(held);
    vi.advanceTimersByTime(1);
    expect(status()).toBe(false);
  });

  test('one that ends just as its view is drawn is over', async () => {
    const { client } = await connectClient();
    const report = (uploads: Record<string, object>) => client.uploadManager.state.next({ uploads });
    report({ a: {} });
    const useLateView = () => {
      const upload = usePendingAttachmentUpload('a');
      // Ends the upload after the render has read it as running, but before passive effects run.
      useLayoutEffect(() => report({}), []);
      return upload;
    };
    const { result } = renderHook(useLateView, { client });
    await expect.poll(() => result.current.isUploading).toBe(false);
  });

  test('a new try ends the hold, and another id forgets it', async () => {
    const { report, status } = await follow();
    report({ a: { uploadProgress: 95 } });
    report({});
    report({ a: { uploadProgress: 92 } });
    // Long past the 350 ms, so a timer left over from the first try would show.
    vi.advanceTimersByTime(1000);
    expect(status()).toBe(92);
    report({});
    // The order matters: showing b first has to drop what was held for a.
    expect([status('b'), status('a')]).toEqual([false, false]);
  });
});
