import type { ChatChannel } from '../channels/ChatChannel';
import { DravelChat } from '../DravelChat';
import { FakeService } from './FakeService';
import { addFamilyChats } from './family';
import { FAMILY_CID, ME } from './people';

export interface FakeChatSetup {
  client: DravelChat;
  service: FakeService;
  /** Watches that chat, by default the family's group. */
  open(cid?: string): Promise<ChatChannel>;
}

function familyService(): FakeService {
  const service = new FakeService();
  addFamilyChats(service);
  return service;
}

/**
 * A real client, connected as Anna. Hand in `new FakeService()` to begin without chats, or a service in use for
 * a second phone of hers. End it with `client.disconnectUser()`.
 */
export async function connectFakeClient(service = familyService()): Promise<FakeChatSetup> {
  const client = new DravelChat('made-up', {
    client: { transport: service, timing: { firstRetry: 20, longestRetry: 100 } },
  });
  await client.connectUser(ME, 'made-up');
  const open = async (cid = FAMILY_CID) => {
    const channel = client.channel('messaging', cid.replace('messaging:', ''));
    await channel.watch();
    return channel;
  };
  return { client, service, open };
}
