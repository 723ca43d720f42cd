import type { DravelChat } from '../DravelChat';
import type { UploadOptions, UploadSource } from '../transport/Transport';

/** A line of 64 kbit/s takes as long for a single packet of an upload. */
const QUICK_ANSWER_MS = 200;

/** How long a file may be silent on a line that seems idle, once it was given up there. By its address. */
const patience = new Map<string, number>();

/**
 * A silent upload may be on its way until the device changes its network, or the line turns out to be idle: there pings
 * are answered at once. So they are on a weak line that lets them overtake: there the next attempt is given four times as
 * long. A lost socket is no sign, since a weak line that an upload fills loses it, too.
 */
export function followLine(
  client: DravelChat,
  { uri }: UploadSource,
  { onProgress, ...options }: UploadOptions,
) {
  const { networkConnection, wsConnection } = client;
  const network = () => networkConnection.state.getLatestValue();
  let last = network();
  let quickSince: number | undefined;
  // One quick answer may fall into a pause of the upload. By then there was another, or the socket is lost.
  const { pingInterval, pongLimit } = client.timers.timing;
  const limit = patience.get(uri) ?? pingInterval + pongLimit;
  return {
    ...options,
    onProgress: (percent: number) => {
      last = network();
      quickSince = undefined;
      onProgress?.(percent);
    },
    mayBeUnderWay: () => {
      const { connection, isHealthy } = wsConnection;
      const isQuick = isHealthy && Number(connection?.roundTrip) < QUICK_ANSWER_MS;
      quickSince = isQuick ? (quickSince ?? Date.now()) : undefined;
      const isIdle = quickSince !== undefined && Date.now() - quickSince > limit;
      if (isIdle) patience.set(uri, 4 * limit);
      return last === network() && !isIdle;
    },
  };
}
