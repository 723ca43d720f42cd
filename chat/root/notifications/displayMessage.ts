/*
 * Turns a notification into the sentence that a user reads. A map leads from the notification's
 * type to a function that gets the translator and the whole record, so a wording can draw on the
 * metadata or on the message. Small factories build the common wordings, and the cases that depend
 * on a particular reason have functions of their own. A type without an entry falls back to the
 * notification's message.
 */
import { type NotificationRecord, CORE_NOTIFICATION_TYPE as TYPE } from '../../../clients/chat';
import type { TextKey, Translator } from '../i18n/translator';

/**
 * The translator is passed on each call instead of being captured, so the one module-wide map
 * serves whichever translator the caller has.
 */
type Wording = (t: Translator, notification: NotificationRecord) => string;

/**
 * Ignores the notification: the sentence is the same whatever the metadata says.
 */
const fixed =
  (key: string, defaultText: string): Wording =>
  (t) =>
    t(key, defaultText);

/** A word or two go on the kit's sentence. A sentence of the service's own stays as it is: it may begin with a name. */
const asEnding = (reason: string) => (/[.!?]$/.test(reason) ? reason : reason.toLowerCase());

/**
 * An empty reason counts as none, which avoids a sentence that ends in a bare colon. "Can't Reach"
 * is put in as "can't reach", while "Vinto's server has no room." goes in unchanged because of its
 * full stop.
 */
const withReason =
  (reasonKey: TextKey, plainKey: TextKey): Wording =>
  (t, { metadata }) =>
    metadata?.reason ? t(reasonKey, { reason: asEnding(metadata.reason) }) : t(plainKey);

/**
 * Gives only the end of the sentence, which uploadBlocked puts in the place of {{reason}}.
 */
const blockedCause: Wording = (t, { metadata }) => {
  // Only a missing reason is unknown. An empty string passes this test and ends up as an
  // unsupported file type.
  if (metadata?.reason === undefined)
    return t('notifications.attachmentUploadBlocked.reason.unknownError.text', 'unknown error');
  // The comparison is exact: "SIZE_LIMIT" does not match and is worded as an unsupported file
  // type.
  if (metadata.reason === 'size_limit')
    return t('notifications.attachmentUploadBlocked.reason.sizeLimit.text', 'size limit');
  // The catch-all for a reason that is present but is not the size limit.
  return t('notifications.attachmentUploadBlocked.reason.unsupportedFileType.text', 'unsupported file type');
};

/**
 * Two translations are nested here: the cause is translated first and then handed to the outer
 * sentence as a value. A translation of the outer text has to keep the {{reason}} placeholder, or
 * the cause is lost.
 */
const uploadBlocked: Wording = (t, notification) =>
  t('notifications.attachmentUploadBlocked.error', 'Attachment upload blocked due to {{reason}}', {
    reason: blockedCause(t, notification),
  });

/**
 * Picks a whole sentence per reason instead of joining parts, so each can be translated freely.
 */
const commandDisabled: Wording = (t, { metadata }) => {
  // Lower-casing lets "Editing" match the first case. Without metadata or a reason the value is
  // undefined and the default applies.
  switch (metadata?.reason?.toLowerCase()) {
    case 'editing':
      return t('notifications.commandUnavailable.whileEditing.error', 'Command not available while editing');
    case 'quoted_message':
      return t(
        'notifications.commandUnavailable.whileReplying.error',
        'Command not available while replying',
      );
    default:
      return t('notifications.commandUnavailable.error', 'Command not available');
  }
};

/**
 * The reason carries the number of excess characters as text: "12" gives "Too long for one
 * message, by 12 characters." With a missing or empty reason the sentence does without a number.
 */
const tooLong: Wording = (t, { metadata }) =>
  metadata?.reason
    ? t(
        'notifications.messageTooLong.byCharacters.error',
        'Too long for one message, by {{number}} characters.',
        {
          number: metadata.reason,
        },
      )
    : t('notifications.messageTooLong.error', 'Too long for one message. The rest is still in the text box.');

/**
 * A Map finds only the keys put into it, so a type such as "constructor" gets no wording, as it
 * would from a plain object's prototype. Its key type admits undefined because a notification may
 * have no type.
 */
const WORDINGS = new Map<string | undefined, Wording>(
  Object.entries<Wording>({
    [TYPE.attachmentFileMissing]: fixed(
      'notifications.attachmentFileMissing.error',
      'File is required for upload attachment',
    ),
    [TYPE.attachmentIdMissing]: fixed(
      'notifications.attachmentIdMissing.error',
      'Local upload attachment missing local id',
    ),
    [TYPE.attachmentUploadBlocked]: uploadBlocked,
    [TYPE.attachmentUploadFailed]: withReason(
      'notifications.attachmentUploadFailed.withReason.error',
      'notifications.attachmentUploadFailed.error',
    ),
    [TYPE.attachmentUploadInProgress]: fixed(
      'notifications.attachmentUploadInProgress.error',
      'Wait until all attachments have uploaded',
    ),
    [TYPE.commandDisabled]: commandDisabled,
    [TYPE.commandNotReady]: fixed('notifications.commandNotReady.error', 'Command not ready to be sent'),
    [TYPE.locationCreateFailed]: fixed('notifications.locationShareFailed.error', 'Failed to share location'),
    [TYPE.messageJumpFailed]: fixed('notifications.messageJumpFailed.error', 'Failed to jump to the message'),
    [TYPE.messageJumpToLatestFailed]: fixed(
      'notifications.messageJumpToLatestFailed.error',
      'Failed to jump to the latest message',
    ),
    [TYPE.messageSendFailed]: fixed('common.sendMessageFailed.error', 'Send message request failed'),
    [TYPE.messageUpdateFailed]: fixed('common.editMessageFailed.error', 'Edit message request failed'),
    [TYPE.pollCastVoteLimit]: fixed(
      'notifications.voteLimitReached.error',
      'Reached the vote limit. Remove an existing vote first.',
    ),
    [TYPE.pollCreateFailed]: withReason(
      'notifications.pollCreateFailed.withReason.error',
      'notifications.pollCreateFailed.error',
    ),
    [TYPE.scheduledMessageBlocked]: fixed(
      'notifications.scheduledMessageBlocked.error',
      'This message cannot be scheduled',
    ),
    [TYPE.scheduledMessageCompositionEnded]: fixed(
      'notifications.scheduledMessageCompositionEnded.error',
      'The scheduled message can no longer be edited',
    ),
    [TYPE.scheduledMessageCreateFailed]: fixed(
      'notifications.scheduledMessageCreateFailed.error',
      'Failed to schedule the message',
    ),
    [TYPE.scheduledMessageUpdateFailed]: fixed(
      'notifications.scheduledMessageUpdateFailed.error',
      'Failed to update the scheduled message',
    ),
    'api:poll:end:failed': withReason('notifications.pollEndFailed.withReason.error', 'poll.endVote.error'),
    'api:poll:end:success': fixed('notifications.pollEnded.text', 'Poll ended'),
    'browser:audio:playback:error': (t, { message }) =>
      message || t('notifications.recordingPlaybackFailed.error', 'Error reproducing the recording'),
    'validation:attachment:count:limit': fixed(
      'attachmentPicker.maxFiles.error',
      'Maximum number of files reached',
    ),
    'validation:message:text:limit': tooLong,
    'channel:jumpToFirstUnread:failed': fixed(
      'channel.jumpToFirstUnreadFailed.error',
      'Failed to jump to the first unread message',
    ),
  }),
);

/** The translated text of a known type, else the notification's own message. */
export function getNotificationDisplayMessage({
  notification,
  t,
}: {
  notification: NotificationRecord;
  t: Translator;
}): string {
  // The fallback applies when the map has no entry. A wording that returns an empty string is
  // kept, since ?? replaces only null and undefined.
  return WORDINGS.get(notification.type)?.(t, notification) ?? notification.message;
}
