/*
 * Fixed limits and commands that clients learn through getAppSettings; the two commands differ
 * only in name.
 */
import { MAX_UPLOAD_BYTES, type ServiceSettings } from '../../clients/protocol';

export const SETTINGS: ServiceSettings = {
  commands: ['mute', 'unmute'].map((name) => ({ id: name, name, args: '[@name]' })),
  mark_types: ['played'],
  max_message_length: 5000,
  max_attachments: 10,
  max_upload_bytes: MAX_UPLOAD_BYTES,
};
