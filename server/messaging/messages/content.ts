import { z } from 'zod';
import type { AttachmentRecord, MessageContent, Whole } from '../../../clients/protocol';
import { Refused, TOO_LARGE } from '../../core/errors';
import { memberIds } from '../channels/records';
import { address, id, ids } from '../fields';
import type { Service } from '../service';
import { SETTINGS } from '../settings';
import type { MessageBody } from './records';

/** Absent and null read alike. */
const maybe = <Schema extends z.ZodType>(schema: Schema) =>
  schema
    .nullable()
    .transform((value) => value ?? undefined)
    .optional();

const amount = z.number().min(0);
const amountOrText = amount.or(z.string().max(20));

const dropped = z
  .unknown()
  .transform(() => undefined)
  .optional();

const ATTACHMENT = z.object({
  type: maybe(z.string().max(50)),
  title: maybe(z.string().max(1000)),
  text: maybe(z.string().max(SETTINGS.max_message_length)),
  title_link: maybe(address),
  og_scrape_url: maybe(address),
  image_url: maybe(address),
  thumb_url: maybe(address),
  asset_url: maybe(address),
  original_width: maybe(amount),
  original_height: maybe(amount),
  duration: maybe(amount),
  // Only the service may put these on a message.
  actions: dropped,
  giphy: maybe(z.record(id, z.object({ url: address, width: amountOrText, height: amountOrText }))),
  custom: maybe(
    z.object({
      mime_type: maybe(z.string().max(200)),
      file_size: maybe(amountOrText),
      duration: maybe(amount),
      waveform_data: maybe(z.array(z.number()).max(100)),
    }),
  ),
} satisfies Record<keyof AttachmentRecord, z.ZodType>);

// Far more than ten files with their details take. Whoever opens the chat loads it with a page of others.
const MAX_CONTENT_BYTES = 48 * 1024;

const isSmall = (content: object) => Buffer.byteLength(JSON.stringify(content)) <= MAX_CONTENT_BYTES;

const FIELDS = z.object({
  text: maybe(z.string()),
  attachments: maybe(z.array(ATTACHMENT).max(2 * SETTINGS.max_attachments)),
  quoted_message_id: maybe(id),
  parent_id: maybe(id),
  show_in_channel: maybe(z.boolean()),
  mentioned_user_ids: maybe(ids),
  mentioned_channel: maybe(z.boolean()),
  mentioned_here: maybe(z.boolean()),
  mentioned_roles: maybe(ids),
  mentioned_group_ids: maybe(ids),
} satisfies Record<keyof Omit<MessageContent, 'poll_id'>, z.ZodType>);

/** A draft may have a longer text than what can be sent. */
export const DRAFT_CONTENT = FIELDS.refine(isSmall, TOO_LARGE);

export const CONTENT = FIELDS.extend({ poll_id: maybe(id) })
  .refine(isSmall, TOO_LARGE)
  .refine(
    ({ text = '' }) => text.length <= SETTINGS.max_message_length,
    `A message can have at most ${SETTINGS.max_message_length} characters.`,
  )
  .refine(
    // The card of a link comes on top of the chosen files.
    ({ attachments = [] }) =>
      attachments.filter((one) => !one.og_scrape_url).length <= SETTINGS.max_attachments,
    `A message can have at most ${SETTINGS.max_attachments} attachments.`,
  );

export const unlessEmpty = <Item>(list?: Item[]) => (list?.length ? list : undefined);

/** Sending settles these, and but for the quote an edit leaves them. */
type Ties = 'quoted_message_id' | 'parent_id' | 'show_in_channel' | 'poll_id';

/** The part of the body that an author writes and an edit replaces. Empty fields are left out. */
export function writtenBody(service: Service, cid: string, content: MessageContent): MessageBody {
  if (!content.text?.trim() && !content.attachments?.length && !content.poll_id)
    throw new Refused(400, 'Write something first.');
  const mentioned = unlessEmpty(content.mentioned_user_ids);
  const members = mentioned ? memberIds(service, cid) : [];
  return {
    text: content.text || undefined,
    attachments: unlessEmpty(content.attachments),
    mentioned_user_ids: unlessEmpty([...new Set(mentioned)].filter((userId) => members.includes(userId))),
    mentioned_channel: content.mentioned_channel || undefined,
    mentioned_here: content.mentioned_here || undefined,
    mentioned_roles: unlessEmpty(content.mentioned_roles),
    mentioned_group_ids: unlessEmpty(content.mentioned_group_ids),
  } satisfies Whole<Omit<MessageContent, Ties>>;
}
