/*
 * Checks the sentence that a notification's type and reason turn into. The translator comes from
 * the first state of a new Draveli18n, so the expected texts are those it gives without further
 * setup. One table pins exact sentences, and the second runs through the core types to see that
 * each has wording.
 */
import { CORE_NOTIFICATION_TYPE as TYPE } from '../../../clients/chat';
import { Draveli18n } from '../i18n/Draveli18n';
import { getNotificationDisplayMessage } from './displayMessage';

const { t } = new Draveli18n().state.getLatestValue();

/**
 * The message "Its own" works as a marker: a result equal to it came from the notification, not
 * from the translated wordings.
 */
const display = (type: string | undefined, reason?: string, message = 'Its own') =>
  getNotificationDisplayMessage({
    notification: { createdAt: 0, id: 'n', message, metadata: { reason }, origin: { emitter: 'Test' }, type },
    t,
  });

// Upper case matters for the cause of a blocked upload but not for a disabled command. The type
// "constructor" must find no wording, though plain objects inherit a member of that name.
test.each([
  [TYPE.attachmentUploadBlocked, 'size_limit', 'Attachment upload blocked due to size limit'],
  [TYPE.attachmentUploadBlocked, 'SIZE_LIMIT', 'Attachment upload blocked due to unsupported file type'],
  [TYPE.attachmentUploadBlocked, undefined, 'Attachment upload blocked due to unknown error'],
  [TYPE.attachmentUploadFailed, "Can't Reach", "The file could not be uploaded: can't reach"],
  [
    TYPE.attachmentUploadFailed,
    "Vinto's server has no room.",
    "The file could not be uploaded: Vinto's server has no room.",
  ],
  [TYPE.attachmentUploadFailed, '', 'The file could not be uploaded'],
  [TYPE.commandDisabled, 'Editing', 'Command not available while editing'],
  [TYPE.commandDisabled, 'quoted_message', 'Command not available while replying'],
  [TYPE.commandDisabled, undefined, 'Command not available'],
  ['validation:message:text:limit', '12', 'Too long for one message, by 12 characters.'],
  [
    'validation:message:text:limit',
    undefined,
    'Too long for one message. The rest is still in the text box.',
  ],
  ['browser:audio:playback:error', undefined, 'Its own'],
  ['constructor', undefined, 'Its own'],
  [undefined, undefined, 'Its own'],
])('%s with the reason %s reads "%s"', (type, reason, text) => {
  expect(display(type, reason)).toBe(text);
});

// With an empty message, a type that lacks wording would yield an empty string and fail the
// pattern.
test.each([...Object.values(TYPE), 'browser:audio:playback:error'])(
  '%s has a sentence of its own',
  (type) => {
    expect(display(type, undefined, '')).toMatch(/^[A-Z]\w* /);
  },
);
