import { useCallback, useEffect, useRef, useState } from 'react';
import { type DravelChat, isNetworkError, RequestError } from '../../clients/chat';
import { appState, belongsOnHomeScreen, openAppSettings, pushService, showAlert, tray } from '../../platform';
import { ServerError } from '../circle/ServerError';
import { TEXTS } from '../texts';
import { registerMessagePush } from './registerMessagePush';

const texts = TEXTS.notifications;

const FIRST_PAUSE_MS = 5000;
const LONGEST_PAUSE_MS = 10 * 60_000;

/** What the server says is meant for people; what a browser or a phone says is not. */
function adviceOn(error: unknown) {
  if (isNetworkError(error)) return TEXTS.errors.noConnection;
  if (belongsOnHomeScreen()) return texts.homeScreenAdvice;
  return error instanceof RequestError || error instanceof ServerError ? error.message : texts.advice;
}

/** Android asks no more once it was refused twice. */
const leadToSettings = () =>
  showAlert(texts.stillOff, texts.refused, [
    { text: TEXTS.cancel, style: 'cancel' },
    { text: texts.openSettings, onPress: () => openAppSettings?.() },
  ]);

/** The server tells only devices without a socket, and the chat root that sees to that is not on every screen. */
function followSight(client: DravelChat) {
  const follow = () => {
    if (appState.current() === 'background') void client.closeConnection();
    if (!appState.isActive()) return;
    tray.clear().catch(() => {});
    if (client.wsConnection.connection?.isDisconnected) client.openConnection().catch(() => {});
  };
  follow();
  return appState.onChange(follow);
}

/** Gives the undo, and a way to try at once. A push service can be out of reach where the family's server is not. */
function keepRegistered(client: DravelChat, report: (isOff: boolean) => void) {
  let isEnded = false;
  let stop: (() => void) | undefined;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let pause = FIRST_PAUSE_MS;

  /** A phone that refuses them is registered all the same: they may be allowed later, in its settings. */
  async function look() {
    const isAllowed = await tray.isAllowed();
    if (!isEnded) report(!isAllowed);
    return isAllowed;
  }

  async function register(isPressed: boolean) {
    try {
      const undo = await registerMessagePush(client, { isPressed });
      stop?.();
      stop = undo;
      clearTimeout(retry);
      retry = undefined;
      if (isEnded) stop();
      else if (!(await look()) && isPressed) leadToSettings();
    } catch (error) {
      if (isEnded) return;
      report(true);
      // Nobody switched them off, so nobody should have to switch them on.
      clearTimeout(retry);
      retry = setTimeout(() => register(false), pause);
      pause = Math.min(pause * 2, LONGEST_PAUSE_MS);
      if (isPressed) showAlert(texts.stillOff, adviceOn(error));
    }
  }

  void register(false);
  const recovery = client.on('connection.recovered', () => retry && void register(false));
  const stopLooking = appState.onActive(() => stop && !retry && void look());
  return {
    register,
    end() {
      isEnded = true;
      clearTimeout(retry);
      recovery.unsubscribe();
      stopLooking();
      stop?.();
    },
  };
}

/** Keeps the connected member's device registered. Nothing waits for that. */
export function useMessagePush(client: DravelChat | undefined) {
  // A note that came a moment after the chats would move them.
  const [isOff, setIsOff] = useState(pushService.isBarred);
  const registration = useRef<ReturnType<typeof keepRegistered>>(undefined);

  useEffect(() => client && followSight(client), [client]);

  useEffect(() => {
    if (!client) return;
    const own = keepRegistered(client, setIsOff);
    registration.current = own;
    return own.end;
  }, [client]);

  const turnOn = useCallback(() => void registration.current?.register(true), []);
  return { note: isOff ? texts.off : '', turnOn };
}
