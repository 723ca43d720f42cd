import { useState } from 'react';
import { videoLoggerSystem } from '../../../clients/call';

/** Gives what catches a failed operation: the kit logs its failures and carries on. */
export const logFailure = (logger: string, text: string) => (error: unknown) =>
  videoLoggerSystem.getLogger(logger).error(text, error);

/** Told when a control's operation is over: with nothing after a success, with the error after a failure. */
export type ResultHandler = (error?: Error) => void;

export function reportResult(
  operation: Promise<unknown>,
  log: (error: unknown) => void,
  handler?: ResultHandler,
) {
  return operation.then(
    () => handler?.(),
    (error: Error) => {
      log(error);
      handler?.(error);
    },
  );
}

/** Whether work that was handed to `whileBusy` is still under way. */
export function useBusy() {
  const [pending, setPending] = useState(0);
  function whileBusy<Result>(work: Promise<Result>) {
    setPending((count) => count + 1);
    return work.finally(() => setPending((count) => count - 1));
  }
  return [pending > 0, whileBusy] as const;
}
