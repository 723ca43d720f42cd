import { useCallback, useRef } from 'react';
import type { DravelChat, NotificationPayload } from '../../../clients/chat';
import { NOTICE_DURATION_MS } from '../../root/constants';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import type { Translator } from '../../root/i18n/translator';
import { getNotificationErrorOptions } from '../../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';

export interface ActionCallbacks {
  onFailure?: (error: unknown) => unknown;
  onSuccess?: () => unknown;
}

/** A notification's type without its last word, and its text. */
export type Notice = [type: string, message: string];

/** A call of the service, and what the user is told of each outcome. */
export interface Operation {
  call: () => Promise<unknown>;
  done: Notice;
  failed: Notice;
}

export interface Tools {
  client: DravelChat;
  t: Translator;
}

/** Only the service decides the outcome: a callback that fails must not turn a success into a failure. */
async function callBack(callback: () => unknown) {
  try {
    await callback();
  } catch (error) {
    console.warn('The callback of a chat action failed', error);
  }
}

/**
 * Gives the function that runs an operation on `subject` and reports its outcome. It never rejects, does nothing when
 * there is no subject or no operation for it, and keeps its identity as long as `key` stays the same.
 */
export function useOperationRunner<Subject>(
  subject: Subject | null | undefined,
  origin: NotificationPayload['origin'],
  { awaitsCallbacks = false, key = subject }: { awaitsCallbacks?: boolean; key?: unknown } = {},
) {
  const { client } = useChatContext();
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();

  const notify = ([type, message]: Notice, outcome: 'failed' | 'success', error?: unknown) =>
    addNotification({
      message,
      options: {
        ...getNotificationErrorOptions(error),
        duration: NOTICE_DURATION_MS,
        severity: outcome === 'failed' ? 'error' : 'success',
        type: `${type}:${outcome}`,
      },
      origin,
    });

  function finish(callback: () => unknown) {
    const called = callBack(callback);
    return awaitsCallbacks ? called : undefined;
  }

  async function run(
    plan: (subject: Subject, tools: Tools) => Operation | undefined,
    callbacks?: ActionCallbacks,
  ) {
    const operation = subject && plan(subject, { client, t });
    if (!operation) return;
    try {
      await operation.call();
    } catch (error) {
      notify(operation.failed, 'failed', error);
      return finish(() => callbacks?.onFailure?.(error));
    }
    notify(operation.done, 'success');
    return finish(() => callbacks?.onSuccess?.());
  }

  // One for each subject: whoever says yes to "Delete chat" when the screen has gone on to another means the first.
  const latest = useRef({ key, run });
  if (latest.current.key !== key) latest.current = { key, run };
  latest.current.run = run;
  const holder = latest.current;
  return useCallback((...args: Parameters<typeof run>) => holder.run(...args), [holder]);
}
