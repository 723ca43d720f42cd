import { NoTokenError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { CanceledError } from '../http/errors';
import { mayPass, statusOf } from '../transport/Api';

/** In a row, on a connection that seems sound. They outlast the time it takes to notice a dead one. */
const MOST_FAILURES = 12;

interface Wait {
  isSuspended(): boolean;
  /** Also without a socket, which rests behind another tab. */
  orReached: boolean;
}

/** Gives whether the connection was missing. */
function untilConnected({ lookout, wsConnection }: DravelChat, { isSuspended, orReached }: Wait) {
  return new Promise<boolean>((resolve) => {
    if (isSuspended()) return resolve(true);
    const end = (wasMissing: boolean) => {
      stop();
      resolve(wasMissing);
    };
    const stop = wsConnection.state.subscribe(({ isHealthy }) => {
      if (isHealthy || isSuspended()) end(true);
    });
    if (orReached) void lookout.untilReached().then(end);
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
      const orReached = !wasSignedOut && failures < MOST_FAILURES;
      if (await untilConnected(client, { isSuspended, orReached })) failures = 0;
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
