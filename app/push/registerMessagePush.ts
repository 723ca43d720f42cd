import type { DravelChat } from '../../clients/chat';
import { pushService } from '../../platform';
import { PUSH_NAME } from '../buildSettings';
import { server } from '../circle/circle';

/** Registers this device and each later token of it. Gives the undo of the latter; `isPressed` lets a browser ask. */
export async function registerMessagePush(
  client: Pick<DravelChat, 'createDevice'>,
  { isPressed = false } = {},
): Promise<() => void> {
  const register = (id: string) =>
    client.createDevice({ id, push_provider: pushService.provider, push_provider_name: PUSH_NAME });
  await pushService.askPermission({ isPressed });
  await register(await pushService.getToken(server.pushKey));
  return pushService.onTokenChange((token) => void register(token).catch(() => {}));
}
