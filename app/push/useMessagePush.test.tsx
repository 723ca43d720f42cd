/*
 * Renders `useMessagePush` as a note that can be pressed, and checks what it says when no push
 * token can be had: that registration is tried again once the connection recovers, and that a
 * press on an iPhone explains the way over the home screen.
 */
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { connectClient, render } from '../../chat/testing';
import type { DravelChat } from '../../clients/chat';
import { pushService } from '../../platform';
import { beOnIPhone } from '../../testing/iPhone';
import { ServerError } from '../circle/ServerError';
import { useMessagePush } from './useMessagePush';

/**
 * The hook's `note` is empty while nothing is wrong, which shows here as "On".
 */
function Note({ client }: { client: DravelChat }) {
  const { note, turnOn } = useMessagePush(client);
  return <Text onPress={turnOn}>{note || 'On'}</Text>;
}

test.each([
  ["the server's", new ServerError(0, 'No connection.')],
  ["the push service's", new Error('java.io.IOException: SERVICE_NOT_AVAILABLE')],
])('notifications that %s silence kept off are on with the next connection', async (_, failure) => {
  const { client } = await connectClient();
  // Only the first request for a token fails. The recovery event finds a retry pending and
  // registers at once, ahead of the first pause of 5 seconds.
  vi.spyOn(pushService, 'getToken').mockRejectedValueOnce(failure).mockResolvedValue('token');
  vi.spyOn(client, 'createDevice').mockResolvedValue(undefined);
  render(<Note client={client} />, { client });
  await expect.element(page.getByText('Notifications are off on this phone.')).toBeVisible();
  client.emit({ type: 'connection.recovered' });
  await expect.element(page.getByText('On', { exact: true })).toBeVisible();
});

test("an iPhone's browser can have them only on the home screen, where one needs a code", async () => {
  beOnIPhone(false);
  const { client } = await connectClient();
  // Each try fails here, but only the pressed one opens an alert.
  vi.spyOn(pushService, 'getToken').mockRejectedValue(new Error('Notifications are not allowed.'));
  render(<Note client={client} />, { client });
  await page.getByText('Notifications are off on this phone.').click();
  await expect
    .element(page.getByRole('alertdialog'))
    .toHaveTextContent(/home screen.* ask the admin for a code/);
});
