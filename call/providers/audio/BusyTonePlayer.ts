import { useEffect } from 'react';
import { type DravelVideoClient, videoLoggerSystem } from '../../../clients/call';
import { useDravelVideoClient } from '../bindings/contexts';
import { CallKitConfig } from '../CallKitConfig';

const TONE_MS = 1500;

const logger = videoLoggerSystem.getLogger('RejectCallWhenBusy');

function playWhenBusy(client: DravelVideoClient) {
  let timer: ReturnType<typeof setTimeout> | undefined;

  const stop = (cid: string) =>
    CallKitConfig.stopBusyTone().then(
      () => logger.info(`Stopped busy tone for call rejection for call cid: ${cid}`),
      (error) => logger.error('stopBusyTone failed:', error),
    );

  const unsubscribe = client.on('call.rejected', ({ call, call_cid: cid, reason }) => {
    if (reason !== 'busy' || call.created_by.id !== client.state.connectedUser?.id) return;
    clearTimeout(timer);
    logger.info(`Playing busy tone for call rejection for call cid: ${cid}`);
    CallKitConfig.playBusyTone().then(
      () => {
        clearTimeout(timer);
        timer = setTimeout(stop, TONE_MS, cid);
      },
      (error) => logger.error('playBusyTone failed:', error),
    );
  });

  return () => {
    clearTimeout(timer);
    CallKitConfig.stopBusyTone().catch((error) => logger.error('stopBusyTone on cleanup failed:', error));
    unsubscribe();
  };
}

/** Plays the busy tone when a call that the user made is rejected as busy. */
export function BusyTonePlayer() {
  const client = useDravelVideoClient();
  useEffect(() => client && playWhenBusy(client), [client]);
  return null;
}
