import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { connectClient, render } from '../../chat/testing';
import type { DravelChat } from '../../clients/chat';
import { pushService } from '../../platform';
import { ServerError } from '../circle/ServerError';
import { useMessagePush } from './useMessagePush';

const Note = ({ client }: { client: DravelChat }) => <Text>{useMessagePush(client).note || 'On'}</Text>;

test('notifications that a lost connection kept off are on with the next one', async () => {
  const { client } = await connectClient();
  vi.spyOn(pushService, 'getToken')
    .mockRejectedValueOnce(new ServerError(0, 'No connection.'))
    .mockResolvedValue('token');
  vi.spyOn(client, 'createDevice').mockResolvedValue(undefined);
  render(<Note client={client} />, { client });
  await expect.element(page.getByText('Notifications are off on this phone.')).toBeVisible();
  client.emit({ type: 'connection.recovered' });
  await expect.element(page.getByText('On', { exact: true })).toBeVisible();
});
