/*
 * Stores and reads message drafts, at most one for each place, which is a channel or a thread in
 * it. A draft is split over two tables, one for the place and one for the message, and reading
 * joins them again. The result is then completed with the channel, the quoted message and that
 * message's poll. Writing collects its statements in one batch, which the caller can also take
 * unexecuted.
 */
import type { OfflineStorage, PreparedQuery, StoredDraft } from '../../../clients/chat';
import {
  type DraftRow,
  mapDraftMessageToStorable,
  mapDraftToStorable,
  mapStorableToDraft,
} from '../rows/drafts';
import { createUpsertQuery, questionMarksFor } from '../sql/builders';
import { selectMessageForId } from './readMessages';
import { lacksKey, report, runBatch, runSingle, selectJoined, selectRows } from './run';
import { upsertMessages } from './writeMessages';

/** Without a parent it means the channel's own draft. */
type Place = { cid: string; parent_id?: string | null };

const DRAFTS = {
  join: { as: 'draftMessage', by: 'draftMessageId', table: 'draftMessage' },
  table: 'draft',
} as const;

/**
 * Newest first, on which getDraftForChannels relies. Drafts of threads are included.
 */
export async function selectDraftMessageFromDraftForChannels(cids?: string[]): Promise<DraftRow[]> {
  report('selectDraftMessageFromDraftForChannels', { cids });
  if (!cids?.length) return [];
  return selectJoined(DRAFTS, `WHERE a.cid in (${questionMarksFor(cids)}) ORDER BY a.createdAt DESC`, cids);
}

export async function selectDraftMessageFromDraft({ cid, parent_id }: Place) {
  report('selectDraftMessageFromDraft', { cid, parent_id });
  // "is" also matches null, where "=" would never find the channel's own draft. An undefined
  // parent becomes null for the same reason.
  return (
    await selectJoined<DraftRow>(DRAFTS, 'WHERE a.cid = ? AND a.parentId is ?', [cid, parent_id ?? null])
  )[0];
}

/** A draft outlives its channel's row, and then counts as none. */
async function complete(draftRow: DraftRow, userId: string) {
  const [channelRow] = await selectRows('channels', { cid: draftRow.cid });
  if (!channelRow) return null;
  const quotedMessageRow = await selectMessageForId(draftRow.quotedMessageId);
  // The poll hangs on the quoted message, so without one there is nothing to look up.
  const [pollRow] = quotedMessageRow ? await selectRows('poll', { id: quotedMessageRow.poll_id }) : [];
  return mapStorableToDraft({ channelRow, draftRow, pollRow, quotedMessageRow, userId });
}

/** The channels' own drafts by cid, without those of their threads. */
export async function getDraftForChannels(input: { channelIds: string[]; userId: string }) {
  report('getDraftsForChannel', input);
  const drafts: Record<string, StoredDraft> = {};
  for (const row of await selectDraftMessageFromDraftForChannels(input.channelIds)) {
    // Threads are sorted out before complete runs, which saves its queries for them.
    const draft = row.parentId === null && (await complete(row, input.userId));
    // The first row wins. As rows come newest first, a channel with several drafts shows its
    // latest.
    if (draft) drafts[row.cid] ??= draft;
  }
  return drafts;
}

export const getDraft: OfflineStorage['getDraft'] = async (input) => {
  report('getDraft', input);
  try {
    const row = await selectDraftMessageFromDraft(input);
    return row ? await complete(row, input.userId) : null;
  } catch (error) {
    console.error('Error in getDraft:', error);
    throw error;
  }
};

/**
 * Without a parent it removes the channel's own draft and leaves those of its threads alone.
 */
const deletionOf = ({ cid, parent_id }: Place): PreparedQuery => [
  'DELETE FROM draft WHERE cid = ? AND parentId IS ?',
  [cid, parent_id ?? null],
];

export const upsertDraft: OfflineStorage['upsertDraft'] = async ({ draft, execute }) => {
  report('upsertDraft', { draft });
  // Drops null and undefined, so a draft without a quote or parent adds no messages.
  const messages = [draft.quoted_message, draft.parent_message].flatMap((message) => message ?? []);
  // The order matters: the old draft of the place goes first, since after the insert the same
  // condition would remove the new one. The message comes before the draft row that refers to it
  // by draftMessageId.
  const queries = [
    deletionOf({ cid: draft.channel_cid, parent_id: draft.parent_id }),
    createUpsertQuery('draftMessage', mapDraftMessageToStorable({ draftMessage: draft.message })),
    createUpsertQuery('draft', mapDraftToStorable({ draft })),
    ...(messages.length > 0 ? await upsertMessages({ execute: false, messages }) : []),
  ];
  return runBatch(queries, execute);
};

export const deleteDraft: OfflineStorage['deleteDraft'] = async ({ execute, ...place }) => {
  report('deleteDraft', place);
  // Without a channel id no statement is made, and the result is an empty list.
  return lacksKey(place.cid) ? [] : runSingle(deletionOf(place), execute);
};
