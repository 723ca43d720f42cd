import { onTestFinished } from 'vitest';
import { connectFakeClient, type FakeService } from '../../clients/chat/testing';

/** A real client on the made-up service, by default with the family's chats. It is disconnected when the test ends. */
export async function connectClient(service?: FakeService) {
  const setup = await connectFakeClient(service);
  onTestFinished(() => setup.client.disconnectUser());
  return setup;
}
