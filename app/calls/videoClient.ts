import type { DravelVideoClient } from '../../call';
import { SERVER_ORIGIN, TEST_DRAVEL } from '../buildSettings';
import { freshToken, saved } from '../circle/circle';
import { patiently } from '../session/connectChat';
import { callKit } from './callKit';

const MOMENT_MS = 3000;

/** The shared call client of the stored member; nothing for anybody else. It needs no screen and no network. */
export async function videoClient(): Promise<DravelVideoClient | undefined> {
  if (TEST_DRAVEL) return undefined;
  // First, since the member may leave while a browser fetches it.
  const { DravelVideoClient } = await callKit.load();
  const [apiKey, me, session] = await Promise.all([saved.dravelKey(), saved.me(), saved.session()]);
  if (!apiKey || !session || me?.status !== 'member') return undefined;
  return DravelVideoClient.getOrCreateInstance({
    apiKey,
    user: { id: me.id, name: me.name },
    tokenProvider: patiently(() => freshToken(me.id)),
    options: { baseURL: SERVER_ORIGIN },
  });
}

/** For a press that comes sooner than the call kit. */
export const videoClientInAMoment = (): Promise<DravelVideoClient | undefined> =>
  Promise.race([
    videoClient().catch(() => undefined),
    new Promise<undefined>((resolve) => setTimeout(resolve, MOMENT_MS)),
  ]);
