/*
 * Shows what surrounds a message's text: header rows, delivery status, footers, replies and
 * reactions. Some of this is set on the rows in `STATES`, and the rest arrives after mounting,
 * when the effect reports a delivery and emits reminders that refer to rows by their id.
 */
import { useEffect } from 'react';
import { msToNs, nowNs, type Reaction, type ReminderRecord } from '../../clients/chat';
import { FAMILY_CID, people } from '../../clients/chat/testing';
import { useFakeChat } from '../fakeChat';
import { MessageStates, type Row } from '../MessageStates';

const { anna, ben, otto, rose, zoe } = people;
/**
 * Negative hours lie in the past: -1 gives the time one hour ago, in nanoseconds.
 */
const inHours = (hours: number) => nowNs() + msToNs(hours * 3_600_000);
/**
 * The keys are message ids and must match those under 'Header rows', or a reminder would find no
 * row. `saved` is a reminder without a time.
 */
const REMINDERS = { due: inHours(2), overdue: inHours(-1), saved: undefined };

const played = {
  mark_groups: { played: { latest_by: [rose, otto].map(({ id }) => ({ created_at: 0, user_id: id })) } },
};

/**
 * Counts fall from 6 for 'like' to 1 for the last type, while the first reaction moves from nine
 * hours ago to four. Sorting by count or by age thus gives the same order.
 */
const reactions = {
  own_reactions: [{ type: 'love', user_id: anna.id } as Reaction],
  reaction_groups: Object.fromEntries(
    ['like', 'love', 'haha', 'wow', 'sad', 'U+1F600'].map((type, index) => [
      type,
      { count: 6 - index, first_reaction_at: inHours(index - 9), last_reaction_at: inHours(0) },
    ]),
  ),
};

/**
 * The rows for sent, delivered and read carry no status of their own. Apart from their text they
 * differ in `created_at`: an hour ahead, six minutes ago and two hours ago.
 */
const STATES: Record<string, Row[]> = {
  'Header rows': [
    {
      id: 'due',
      pinned: true,
      pinned_by: rose,
      settings: { onAlsoSentToChannelHeaderPress() {} },
      show_in_channel: true,
    },
    { id: 'overdue', user: anna },
    { id: 'saved', pinned: true, pinned_by: anna, user: anna },
  ],
  Status: [
    { created_at: inHours(1), status: 'sending', text: 'Sending', user: anna },
    { created_at: inHours(1), text: 'Sent', user: anna },
    { created_at: inHours(-0.1), text: 'Delivered', user: anna },
    { created_at: inHours(-2), text: 'Read', user: anna },
    { status: 'failed', text: 'Failed', user: anna },
  ],
  Footers: [
    { ...played, props: { groupStyles: ['top'] } },
    {
      ...played,
      message_text_updated_at: nowNs(),
      props: { groupStyles: ['bottom'] },
      user: { ...ben, name: 'Benjamin Alexander Berg von Hohenstein-Lindqvist' },
    },
    { type: 'deleted' },
  ],
  Replies: [
    { reply_count: 1, thread_participants: [rose] },
    { reply_count: 12, thread_participants: [rose, otto, ben, zoe], user: anna },
  ],
  Reactions: [
    reactions,
    { ...reactions, settings: { reactionListType: 'segmented' }, user: anna },
    { ...reactions, settings: { reactionListPosition: 'bottom' } },
    { ...reactions, settings: { reactionListPosition: 'bottom', reactionListType: 'segmented' }, user: anna },
  ],
};

export default function MessageParts() {
  const { client, service } = useFakeChat();
  useEffect(() => {
    service.deliver(FAMILY_CID, ben.id);
    // Object keys are strings, so they serve as message ids directly.
    for (const [message_id, remind_at] of Object.entries(REMINDERS)) {
      client.emit({ type: 'reminder.created', reminder: { message_id, remind_at } as ReminderRecord });
    }
  }, [client, service]);
  return <MessageStates states={STATES} />;
}
