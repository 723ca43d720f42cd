import { noNetworkError, RequestError } from '../../shared';
import { makeLocalAttachment } from '../testing';
import { compose, eventually, queued, say, statesOf, textsOf, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

describe('while the writer looks at another tab', () => {
  async function waitBehindAnotherTab() {
    const { anna, annas, bens } = await family().pair({ client: { timing: { pingInterval: 50 } } });
    anna.line.goDown();
    await eventually(() => anna.client.wsConnection.isHealthy).toBe(false);
    const sent = ['On my way', 'Ten minutes', 'Or twelve'].map((text) => say(annas, text));
    await anna.client.closeConnection();
    return { anna, annas, bens, sent };
  }

  test('what waits for the line goes out once it is back, in order', async () => {
    const { anna, bens, sent } = await waitBehindAnotherTab();
    anna.line.isDown = false;
    await Promise.all(sent);
    await eventually(() => textsOf(bens)).toEqual(['On my way', 'Ten minutes', 'Or twelve']);
    expect(anna.line.requests.filter((name) => name === 'getAppSettings')).toHaveLength(1);
  });

  test('a photo that never gets through is not sent for ever, and goes once they are back', async () => {
    const { anna, annas, bens } = await family().pair({ client: { timing: { pingInterval: 5 } } });
    await anna.client.closeConnection();
    const upload = vi.spyOn(anna.line, 'upload').mockRejectedValue(noNetworkError());
    const prepare = anna.client.uploadManager.finishUploads.bind(anna.client.uploadManager);
    const localMessage = compose(annas, 'The lake', { attachments: [makeLocalAttachment()] });
    queued(annas.messageOperations.send({ localMessage, prepare }));
    await eventually(() => upload.mock.calls.length).toBe(12);
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(upload).toHaveBeenCalledTimes(12);
    upload.mockRestore();
    await anna.client.openConnection();
    await eventually(() => textsOf(bens)).toEqual(['The lake']);
  });

  test('what the service turns down for an ended session waits for a new one', async () => {
    const { anna, annas, bens } = await waitBehindAnotherTab();
    const refused: string[] = [];
    anna.line.meddle = (_send, name) => {
      refused.push(name);
      return Promise.reject(new RequestError('Sign in again.', 401));
    };
    anna.line.isDown = false;
    await eventually(() => refused).toContain('sendMessage');
    await new Promise((resolve) => setTimeout(resolve, 200));
    // Each with a new token, too. Nobody asks on and on in the name of who is signed out.
    expect(refused).toEqual(['getAppSettings', 'getAppSettings', 'sendMessage', 'sendMessage']);
    expect(statesOf(annas)?.[0]).toBe('On my way: sending');
    anna.line.meddle = (send) => send();
    await anna.client.openConnection();
    await eventually(() => textsOf(bens)).toHaveLength(3);
  });
});
