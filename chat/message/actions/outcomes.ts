/*
 * Turns the end of an operation into a notice for the user. A table gives the texts and the type
 * for each operation; reportSuccess and reportFailure look them up and send them through one
 * common function. runAndReport puts the two around a piece of asynchronous work, while work that
 * ends in callbacks can call them directly.
 */
import type { Message, NotificationOptions } from '../../../clients/chat';
import { NOTICE_DURATION_MS } from '../../root/constants';
import type { Translator } from '../../root/i18n/translator';
import { getNotificationErrorOptions } from '../../root/notifications/getNotificationErrorOptions';
import type { NotificationApi } from '../../root/notifications/notificationApi';

/**
 * The pair is spread into the translator as its first two arguments, so its order matters.
 */
type Text = readonly [key: string, defaultText: string];

interface Outcome {
  failure: Text;
  /**
   * Left out where a success is to pass without a notice.
   */
  success?: Text;
  /** The notification's type without its last word. */
  type: string;
}

/**
 * Both ways of deleting share this text and the same notification type.
 */
const DELETE_FAILURE: Text = ['message.deleteMessage.error', 'Error deleting message'];

/**
 * With "satisfies" each row is checked against Outcome while the key names are kept, and these
 * make up the Operation type. A new row thus extends that type by itself.
 */
const OUTCOMES = {
  block: { failure: ['channel.blockUserFailed.error', 'Failed to block user'], type: 'api:user:block' },
  copy: {
    failure: ['message.copyMessage.error', 'Failed to copy message'],
    success: ['message.copied.text', 'Message copied to clipboard'],
    type: 'clipboard:message:copy',
  },
  delete: {
    failure: DELETE_FAILURE,
    success: ['message.deleted.text', 'Message deleted'],
    type: 'api:message:delete',
  },
  deleteForMe: { failure: DELETE_FAILURE, type: 'api:message:delete' },
  flag: {
    failure: ['message.flagMessage.error', 'Error adding flag'],
    success: ['message.flagged.text', 'Message has been successfully flagged'],
    type: 'api:message:flag',
  },
  markUnread: {
    failure: [
      'message.markUnreadTooOld.error',
      'Error marking message unread. Cannot mark unread messages older than the newest 100 channel messages.',
    ],
    success: ['message.markedUnread.text', 'Message marked as unread'],
    type: 'api:message:markUnread',
  },
  mute: {
    failure: ['message.muteUser.error', 'Error muting a user ...'],
    success: ['message.userMuted.text', '{{ user }} has been muted'],
    type: 'api:user:mute',
  },
  pin: {
    failure: ['message.pinMessage.error', 'Error pinning message'],
    success: ['message.pinned.text', 'Message pinned'],
    type: 'api:message:pin',
  },
  react: {
    failure: ['message.toggleReaction.error', 'Failed to change the reaction'],
    type: 'api:message:reaction',
  },
  unblock: { failure: ['message.unblockUser.error', 'Failed to unblock user'], type: 'api:user:unblock' },
  unmute: {
    failure: ['message.unmuteUser.error', 'Error unmuting a user ...'],
    success: ['message.userUnmuted.text', '{{ user }} has been unmuted'],
    type: 'api:user:unmute',
  },
  unpin: {
    failure: ['message.unpinMessage.error', 'Error removing message pin'],
    success: ['message.unpinned.text', 'Message unpinned'],
    type: 'api:message:unpin',
  },
} satisfies Record<string, Outcome>;

export type Operation = keyof typeof OUTCOMES;

export interface Reporter {
  addNotification: NotificationApi['addNotification'];
  message: Message;
  t: Translator;
}

/**
 * The given options come after the default duration, so a duration among them wins.
 */
function notify({ addNotification, message }: Reporter, text: string, options: NotificationOptions) {
  addNotification({
    message: text,
    options: { duration: NOTICE_DURATION_MS, ...options },
    origin: { context: { message }, emitter: 'MessageActions' },
  });
}

export function reportSuccess(reporter: Reporter, operation: Operation) {
  // The annotation is needed because some rows have no success key, which their exact types would
  // not let us read.
  const { success, type }: Outcome = OUTCOMES[operation];
  if (!success) return;
  const { user } = reporter.message;
  // Only the mute texts have a place for the user. The id steps in when the name is missing or
  // empty.
  const text = reporter.t(...success, { user: user?.name || user?.id });
  notify(reporter, text, { severity: 'success', type: `${type}:success` });
}

export function reportFailure(reporter: Reporter, operation: Operation, cause: unknown) {
  const { failure, type }: Outcome = OUTCOMES[operation];
  // The service's errors are sentences for people; a clipboard's are not.
  const ownText = operation !== 'copy' && cause instanceof Error && cause.message;
  // An error with the message "Too old." is shown in those words; a cause that is no Error, or has
  // no message, gets the translated text. The options drawn from the cause are spread first, so
  // they cannot change the severity or the type set here.
  notify(reporter, ownText || reporter.t(...failure), {
    ...getNotificationErrorOptions(cause),
    severity: 'error',
    type: `${type}:failed`,
  });
}

/** Tells how the work ended, and never rejects. */
export async function runAndReport(reporter: Reporter, operation: Operation, work: () => Promise<unknown>) {
  // The report of success stands inside the try, so an exception from it is reported as a failure
  // too. Work that throws before it returns a promise is also caught.
  try {
    await work();
    reportSuccess(reporter, operation);
  } catch (error) {
    reportFailure(reporter, operation, error);
  }
}
