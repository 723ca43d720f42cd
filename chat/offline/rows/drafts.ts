/*
 * Converts a draft between its record and two rows, `draft` and `draftMessage`. On the way in, the
 * draft row keeps only the ids of the draft message and the quoted message, so the content has to
 * be stored through `mapDraftMessageToStorable` as well. On the way out, `mapStorableToDraft` puts
 * the record together again from rows that the caller has already joined.
 */
import type { StoredDraft, StoredDraftMessage } from '../../../clients/chat';
import type { Row, Storable } from '../sql/schema';
import { mapStorableToChannel } from './channels';
import { mapStorableToMessage } from './messages';
import type { RowWithUser } from './people';
import { fromJson, mapStorableToRequiredTimestamp, mapTimestampToStorable, toJson } from './values';

/**
 * A draft row with the row of its message nested in it, found through `draftMessageId`.
 */
export type DraftRow = Row<'draft'> & { draftMessage: Row<'draftMessage'> };

/**
 * Turns null into an absent value, so that the column isn't given the text "null". An upsert
 * leaves an absent column out of its statement.
 */
const toJsonIfSet = (value?: object | null) => toJson(value ?? undefined);

export const mapDraftMessageToStorable = ({
  draftMessage,
}: {
  draftMessage: StoredDraftMessage;
}): Storable<'draftMessage'> => ({
  attachments: toJsonIfSet(draftMessage.attachments),
  custom: toJsonIfSet(draftMessage.custom),
  id: draftMessage.id,
  mentionedChannel: draftMessage.mentioned_channel,
  mentionedGroupIds: toJsonIfSet(draftMessage.mentioned_group_ids),
  mentionedHere: draftMessage.mentioned_here,
  mentionedRoles: toJsonIfSet(draftMessage.mentioned_roles),
  mentionedUsers: toJsonIfSet(draftMessage.mentioned_users),
  parentId: draftMessage.parent_id,
  poll_id: draftMessage.poll_id,
  quotedMessageId: draftMessage.quoted_message_id,
  showInChannel: draftMessage.show_in_channel,
  silent: draftMessage.silent,
  text: draftMessage.text,
  type: draftMessage.type,
});

/**
 * Columns that are NULL or empty come back as undefined, which mirrors `toJsonIfSet`.
 */
export const mapStorableToDraftMessage = (row: Row<'draftMessage'>): StoredDraftMessage => ({
  attachments: fromJson(row.attachments, undefined),
  custom: fromJson(row.custom, undefined),
  id: row.id,
  mentioned_channel: row.mentionedChannel,
  mentioned_group_ids: fromJson(row.mentionedGroupIds, undefined),
  mentioned_here: row.mentionedHere,
  mentioned_roles: fromJson(row.mentionedRoles, undefined),
  mentioned_users: fromJson(row.mentionedUsers, undefined),
  parent_id: row.parentId,
  poll_id: row.poll_id,
  quoted_message_id: row.quotedMessageId,
  show_in_channel: row.showInChannel,
  silent: row.silent,
  text: row.text,
  type: row.type,
});

export const mapDraftToStorable = ({ draft }: { draft: StoredDraft }): Storable<'draft'> => ({
  cid: draft.channel_cid,
  createdAt: mapTimestampToStorable(draft.created_at),
  draftMessageId: draft.message.id,
  parentId: draft.parent_id,
  quotedMessageId: draft.quoted_message?.id,
});

interface DraftRows {
  channelRow: Row<'channels'>;
  draftRow: DraftRow;
  /** The poll of the quoted message. */
  pollRow?: Row<'poll'>;
  /**
   * Left out when the draft quotes nothing or the quoted message is not at hand.
   */
  quotedMessageRow?: RowWithUser<'messages'>;
  /**
   * Passed on to `mapStorableToMessage`, which uses it to tell own reactions apart.
   */
  userId: string;
}

/**
 * The poll row is used only together with a quoted message row; without one, `quoted_message` is
 * undefined. No reaction rows are passed on, so the quoted message comes back with empty
 * `latest_reactions` and `own_reactions`.
 */
export function mapStorableToDraft(rows: DraftRows): StoredDraft {
  const { channelRow, draftRow, pollRow, quotedMessageRow: messageRow, userId } = rows;
  return {
    channel: mapStorableToChannel(channelRow).channel,
    channel_cid: draftRow.cid,
    created_at: mapStorableToRequiredTimestamp(draftRow.createdAt),
    message: mapStorableToDraftMessage(draftRow.draftMessage),
    parent_id: draftRow.parentId,
    quoted_message: messageRow && mapStorableToMessage({ messageRow, pollRow, userId }),
  };
}
