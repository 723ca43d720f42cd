import type { DravelChat } from '../DravelChat';
import type { UploadOptions } from '../transport/Transport';

/** A line of 64 kbit/s takes as long for a single packet of an upload. */
const QUICK_ANSWER_MS = 200;

/**
 * A silent upload may be on its way until the device changes its network, or the line turns out to be idle: there pings
 * are answered at once. A lost socket is no sign, since a weak line that an upload fills loses it, too.
 */
export function followLine(client: DravelChat, { onProgress, ...options }: UploadOptions) {
  const { networkConnection, wsConnection } = client;
  const network = () => networkConnection.state.getLatestValue();
  let last = network();
  let quickSince: number | undefined;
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
      // One quick answer may fall into a pause of the upload. By then there was another, or the socket is lost.
      const { pingInterval, pongLimit } = client.timers.timing;
      const isIdle = quickSince !== undefined && Date.now() - quickSince > pingInterval + pongLimit;
      return last === network() && !isIdle;
    },
  };
}
