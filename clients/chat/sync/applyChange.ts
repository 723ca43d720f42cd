/*
 * Sorts one change to the store that keeps its kind of record and turns the result into the event
 * for listeners, or into `undefined` when there is nothing to tell. Users, reminders, polls and
 * relations go to stores of the whole client. What is left belongs to a chat: a loaded one takes
 * it into its replica, while for others the thread list is told of messages and the chat may be
 * looked up. Kinds are mostly told apart by their fields, so unknown ones must be sifted out
 * before, as `Sync` does.
 */
import type { Change, ServiceEvent, UserRecord } from '../../protocol';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import type { ChatEvent } from '../events';

/**
 * What remains after this exclusion names its chat in one of the places that `cidOf` looks at. A
 * new kind of change without a chat has to be added here.
 */
type OfChannel<Any> = Exclude<
  Any,
  { type: `user.${string}` | `reminder.${string}` | 'relations.updated' | 'poll.updated' }
>;
type ChannelEvent = OfChannel<ServiceEvent>;

export function cidOf(event: OfChannel<Change>): string {
  if ('cid' in event) return event.cid;
  if ('message' in event) return event.message.cid;
  if ('read' in event) return event.read.cid;
  if ('channel' in event) return event.channel.cid;
  return 'draft' in event ? event.draft.cid : event.membership.cid;
}

/**
 * A record that changes nothing gives no event, which keeps a repeated one silent. Listeners get
 * the user from the store, not the record that came in.
 */
function applyUser(client: DravelChat, record: UserRecord): ChatEvent | undefined {
  const changed = client.users.merge(record);
  if (!changed) return undefined;
  client.channelManager.onUserChanged(record.id, changed);
  const type = changed === 'profile' ? 'user.updated' : 'user.presence.changed';
  return { type, user: client.users.get(record.id) };
}

function applyToChannel(channel: ChatChannel, event: ChannelEvent): ChatEvent | undefined {
  const { hydrator } = channel.getClient();
  const { replica } = channel;
  const cid = cidOf(event);
  switch (event.type) {
    case 'channel.updated':
      // A refusal may be on its way that is older than this proof of membership.
      if (replica.isStale) channel.getClient().channelManager.refresh(cid);
      return replica.mergeChannel(event.channel) ? { type: event.type, cid } : undefined;
    case 'channel.removed':
      return replica.remove(event.seq) ? { type: event.type, cid } : undefined;
    case 'channel.reset':
      return void replica.distrust();
    case 'membership.updated':
      return void replica.mergeMembership(event.membership);
    case 'read.updated':
      return void replica.mergeRead(event.read);
    case 'draft.updated':
      return replica.mergeDraft(event.draft) ? { type: event.type, cid, draft: event.draft } : undefined;
    case 'message.removed':
      replica.removeMessages(event.message_ids);
      return { type: event.type, cid, message_ids: event.message_ids };
    default: {
      // When the replica gives no message back, the record of the event is hydrated instead, so
      // listeners are told of it either way.
      const held = replica.mergeMessage(event.message, event.type === 'message.new');
      const message = held ?? hydrator.message(event.message);
      if ('reaction' in event)
        return { type: event.type, cid, message, reaction: hydrator.reaction(event.reaction) };
      return { type: event.type, cid, message };
    }
  }
}

/** Takes one change into the stores, and gives what listeners are to be told of it. Harmless a second time. */
export function applyChange(client: DravelChat, event: ServiceEvent): ChatEvent | undefined {
  if ('user' in event) return applyUser(client, event.user);
  if ('reminder' in event) {
    const { type, reminder, seq } = event;
    return client.reminders.admits(reminder, seq) ? { type, reminder } : undefined;
  }
  if ('poll' in event) return void client.polls.merge(event.poll);
  if ('relations' in event) {
    return client.relations.merge(event.relations)
      ? { type: 'notification.channel_mutes_updated' }
      : undefined;
  }
  // What follows of the channel's messages is one page, and names no thread.
  if (event.type === 'channel.reset') client.threads.paginator.distrust();
  const cid = cidOf(event);
  const channel = client.channelManager.get(cid);
  if (channel?.initialized) return applyToChannel(channel, event);
  // The list of threads reaches further than the loaded chats.
  if ('message' in event) client.threads.noteMessage(channel, event.message, event.type === 'message.new');
  // An edit, a read mark or a removal does not bring in a chat that is not loaded; these three
  // kinds do.
  if (event.type === 'channel.updated' || event.type === 'channel.reset' || event.type === 'message.new') {
    client.channelManager.discover(cid);
  }
  return undefined;
}
