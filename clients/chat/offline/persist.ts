import { NoTokenError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { CanceledError } from '../http/errors';
import { mayPass, statusOf } from '../transport/Api';

/** In a row, on a connection that seems sound. They outlast the time it takes to notice a dead one. */
const MOST_FAILURES = 12;

function untilConnected({ wsConnection }: DravelChat, isSuspended: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    if (isSuspended()) return resolve();
    const stop = wsConnection.state.subscribe(({ isHealthy }) => {
      if (!isHealthy && !isSuspended()) return;
      stop();
      resolve();
    });
  });
}

/**
 * Tries `work`, for however long the connection is missing. Gives nothing once it is no longer wanted, and rejects with
 * what will not pass by itself.
 */
export async function persist<Result>(
  client: DravelChat,
  work: () => Promise<Result>,
  isWanted = () => true,
  isSuspended = () => false,
): Promise<Result | undefined> {
  let wasSignedOut = false;
  for (let failures = 0; ; failures++) {
    const { isHealthy, isResting } = client.wsConnection;
    // In the background the socket is closed with the network still there: what was just sent goes out from the pocket.
    if (!isHealthy && (failures > 0 || !isResting)) {
      failures = 0;
      await untilConnected(client, isSuspended);
    }
    if (isSuspended()) throw new CanceledError();
    if (!isWanted()) return undefined;
    try {
      return await work();
    } catch (error) {
      const isSignedOut = statusOf(error) === 401;
      const isOver = failures >= MOST_FAILURES && !(error instanceof NoTokenError);
      // The next connection is that of a new sign-in, or else the service contradicts itself.
      const isHopeless = isSignedOut ? wasSignedOut : isOver || !mayPass(error);
      if (isHopeless && !isSuspended()) throw error;
      wasSignedOut = isSignedOut;
    }
    await client.timers.sleep(client.timers.retryPause(failures));
  }
}
