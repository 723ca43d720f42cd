/*
 * Turns channel and message filters into a `searchMessages` request for each page, and decides
 * what an event does to messages already found. The base class drives it: it asks for pages, uses
 * the ids to leave out messages it holds, and lays the revisions over the list. Filters and sort
 * are read at each fetch, so changing them also affects later pages of a running query.
 */
import type { ChatEvent } from '../events';
import type { Message } from '../records';
import { directionOf, type OneOf, refuseOthers, type SearchSort, valuesOf } from './filters';
import { type Revision, ServiceSearchSource } from './ServiceSearchSource';

export interface MessageSearchChannelFilters {
  cid?: OneOf;
  /** The own user, unless the key is present. The service never searches the chats of others. */
  members?: OneOf;
}

interface AttachmentFilter {
  'attachments.type'?: OneOf;
}

export interface MessageSearchFilters extends AttachmentFilter {
  $or?: Required<AttachmentFilter>[];
  pinned?: boolean;
  /** "regular", unless the key is present. */
  type?: Message['type'];
}

function attachmentTypesOf({ $or, 'attachments.type': types, ...others }: MessageSearchFilters) {
  // `$or` passes only while `attachments.type` has no value, because the request has a single list
  // of types. An `$or` of "image" and `{ $in: ["video", "file"] }` becomes one list of the three.
  refuseOthers({ ...others, $or: types && $or });
  return $or?.flatMap((one): string[] => attachmentTypesOf(one) ?? []) ?? valuesOf(types);
}

/** Messages whose text holds the query. */
export class MessageSearchSource extends ServiceSearchSource<Message> {
  messageSearchChannelFilters: MessageSearchChannelFilters = {};
  messageSearchFilters: MessageSearchFilters = {};
  /** By `created_at`; the newest first unless given. */
  messageSearchSort: SearchSort = [];

  protected async fetchPage(text: string, next?: string) {
    const { api, hydrator, userId } = this.client;
    // The spread comes last, so a key present with the value undefined replaces the default and
    // that condition falls away.
    const { cid, members, ...others } = { members: userId, ...this.messageSearchChannelFilters };
    const { type, pinned, ...attachments } = { type: 'regular', ...this.messageSearchFilters };
    refuseOthers(others);
    const page = await api.request('searchMessages', {
      cids: valuesOf(cid),
      member_ids: valuesOf(members),
      text,
      type,
      pinned,
      attachment_types: attachmentTypesOf(attachments),
      oldest_first: directionOf(this.messageSearchSort, 'created_at') === 1,
      limit: this.pageSize,
      next,
    });
    return { items: page.messages.map((record) => hydrator.message(record)), next: page.next };
  }

  protected idOf({ id }: Message) {
    return id;
  }

  protected revisionBy(event: ChatEvent): Revision<Message> | undefined {
    switch (event.type) {
      case 'message.updated': {
        const { message } = event;
        // Without a `pinned` filter the message's own value is the default, so the comparison
        // below holds either way.
        const { pinned = message.pinned } = this.messageSearchFilters;
        const kept = message.type !== 'deleted' && message.pinned === pinned ? message : undefined;
        return (item) => (item.id === message.id ? kept : item);
      }
      case 'message.removed':
        return (item) => (event.message_ids.includes(item.id) ? undefined : item);
      case 'channel.removed':
        return (item) => (item.cid === event.cid ? undefined : item);
      default:
        return undefined;
    }
  }
}
