import { useCallback, useEffect, useRef, useState } from 'react';
import { type DravelChat, isNetworkError, RequestError } from '../../clients/chat';
import { appState, showAlert, tray } from '../../platform';
import { ServerError } from '../circle/ServerError';
import { TEXTS } from '../texts';
import { registerMessagePush } from './registerMessagePush';

const texts = TEXTS.notifications;

/** What the server says is meant for people; what a browser or a phone says is not. */
function adviceOn(error: unknown) {
  if (isNetworkError(error)) return TEXTS.errors.noConnection;
  return error instanceof RequestError || error instanceof ServerError ? error.message : texts.advice;
}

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

/** Keeps the connected member's device registered. Nothing waits for that. */
export function useMessagePush(client: DravelChat | undefined) {
  const [isOff, setIsOff] = useState(false);
  const registerByPress = useRef<() => void>(undefined);

  useEffect(() => client && followSight(client), [client]);

  useEffect(() => {
    if (!client) return;
    let isEnded = false;
    let lacksNetwork = false;
    let stop: (() => void) | undefined;
    const register = (isPressed: boolean) =>
      registerMessagePush(client, { isPressed }).then(
        (undo) => {
          stop?.();
          stop = undo;
          lacksNetwork = false;
          if (isEnded) stop();
          else setIsOff(false);
        },
        (error) => {
          if (isEnded) return;
          setIsOff(true);
          lacksNetwork = isNetworkError(error);
          if (isPressed) showAlert(texts.stillOff, adviceOn(error));
        },
      );
    void register(false);
    registerByPress.current = () => void register(true);
    // Nobody switched them off, so nobody should have to switch them on.
    const recovery = client.on('connection.recovered', () => {
      if (lacksNetwork) void register(false);
    });
    return () => {
      isEnded = true;
      recovery.unsubscribe();
      stop?.();
    };
  }, [client]);

  const turnOn = useCallback(() => registerByPress.current?.(), []);
  return { note: isOff ? texts.off : '', turnOn };
}
