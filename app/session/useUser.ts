import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import type { DravelChat } from '../../clients/chat';
import { outgoing, picking, pushService, tray, unsentFiles } from '../../platform';
import { callKit } from '../calls/callKit';
import { otherUserSeen, saved, server } from '../circle/circle';
import { poll } from '../poll';
import { TEXTS } from '../texts';
import { confirm } from '../ui/confirm';
import { askForConfig } from './firstConfig';
import { UserSession } from './UserSession';

const REFRESH_MS = 15_000;

async function endPushes() {
  pushService.forget();
  await tray.clear({ rings: true });
}

/** Neither calls nor unsent messages of one member are left for the next. */
const endMember = async () => {
  const endCalls = callKit.parts?.CallKitConfig.onPushLogout ?? endPushes;
  await Promise.allSettled([outgoing.clear(), unsentFiles.clear(), picking.clear(), endCalls()]);
};

/** What another window holds, or there is no connection for yet, lies on the device. */
async function holdsUnsent(client?: DravelChat): Promise<boolean> {
  if (client && !(client.outbox.isEmpty && client.unsentFiles.isEmpty)) return true;
  await client?.outbox.whenWritten();
  const places = [outgoing, unsentFiles];
  const areEmpty = await Promise.all(places.map((place) => place.isEmpty().catch(() => true)));
  return areEmpty.includes(false);
}

/** The user, kept fresh while the app is in front. */
export function useUser() {
  const [session] = useState(() => new UserSession(server, saved, endMember));
  const subscribe = useCallback((onChange: () => void) => session.state.subscribe(onChange), [session]);
  const state = useSyncExternalStore(subscribe, () => session.state.getLatestValue());
  const admin = state.user?.admin;

  useEffect(
    () => poll(session.refresh, { everyMs: REFRESH_MS, onlyInFront: true, onComingToFront: true }),
    [session],
  );

  useEffect(() => void askForConfig(), []);

  useEffect(() => otherUserSeen.subscribe(() => void session.refresh()), [session]);

  const isLookingForUnsent = useRef(false);
  const askToSignOut = useCallback(
    async (client?: DravelChat) => {
      // Until the question stands, a second press is part of the first.
      if (isLookingForUnsent.current) return;
      isLookingForUnsent.current = true;
      const isUnsent = await holdsUnsent(client).finally(() => {
        isLookingForUnsent.current = false;
      });
      const { title, adminText, memberText, unsentText, button } = TEXTS.signOut;
      const text = admin ? adminText : memberText;
      const message = isUnsent ? `${unsentText}\n\n${text}` : text;
      confirm({ title, message, action: button, onConfirm: session.signOut });
    },
    [admin, session],
  );

  const { refresh, forget: startAgain, signInAgain } = session;
  return { ...state, refresh, startAgain, signInAgain, askToSignOut };
}
