/*
 * Carries out each operation of the protocol on a FakeWorld, always on behalf of `ME`.
 * `FakeService.request` picks the entry by name, hands itself over as the world, and adds the
 * events published during the call to whatever the entry returns. Entries that change something
 * can therefore return nothing and let their events speak. They have to finish synchronously: the
 * result is spread without being awaited, and later events would miss the answer. The helpers
 * above the table cut pages and build snapshots, which the querying entries share.
 */
import {
  type AnswerOf,
  type ChannelSnapshot,
  foldText,
  type MessagePage,
  type MessageRecord,
  type MessageSearch,
  matcherOf,
  nowNs,
  type OperationName,
  type PageAnchor,
  type PeopleSearch,
  type RelationsRecord,
  type RequestOf,
  type ThreadSnapshot,
} from '../../protocol';
import { RequestError } from '../../shared';
import { isScrapedContent } from '../attachments';
import { type FakeChat, type FakeWorld, found, toMembers } from './FakeWorld';
import { directCid, ME } from './people';
import { picture } from './picture';

/** `events` and `seq` are added to every answer afterwards. */
type Own<Name extends OperationName> = Omit<AnswerOf<Name>, 'events' | 'seq'>;
type Answers = {
  /**
   * An operation whose answer has no fields of its own, or just an index signature, may return
   * anything, so that an entry can simply pass on a call to the world. The others must return
   * their exact fields.
   */
  [Name in OperationName]: (
    world: FakeWorld,
    request: RequestOf<Name>,
  ) => keyof Own<Name> extends never ? unknown : string extends keyof Own<Name> ? unknown : Own<Name>;
};

/**
 * For requests that are accepted without changing the world; the answer then holds just `events`
 * and `seq`.
 */
const nothing = () => undefined;

/**
 * Returning `never` lets this stand in for an entry of any operation.
 */
function refuse(): never {
  throw new RequestError('You are not allowed to do that.', 403);
}

/**
 * `next` is the index at which the following page starts, as text. With 5 items and a limit of 2
 * the pages end at 2, 4 and 6; the last holds one item and, as 6 is not below 5, has no `next`.
 */
function paged<T>(all: T[], { limit, next }: { limit: number; next?: string }) {
  const end = Number(next ?? 0) + limit;
  return { items: all.slice(end - limit, end), next: end < all.length ? String(end) : undefined };
}

/**
 * Expects the messages oldest first and works out the exclusive `end` of the page, from which
 * `start` follows. Without an anchor it is the newest page.
 */
function pageOf(all: MessageRecord[], limit: number, anchor?: PageAnchor): MessagePage {
  let end = all.length;
  // The anchor itself is left out. Of positions 1 to 10, `before: 5` with a limit of 3 gives an
  // end of 4 and so positions 2 to 4.
  if (anchor && 'before' in anchor) end = all.filter(({ position }) => position < anchor.before).length;
  if (anchor && 'after' in anchor)
    end = all.filter(({ position }) => position <= anchor.after).length + limit;
  if (anchor && 'around' in anchor) {
    const target = found(
      all.find(({ id }) => id === anchor.around),
      'message',
    );
    // For index 90 and a limit of 30 the slice runs from 75 to 105: 15 older messages, the target
    // and 14 newer ones. Near either end of the history the page is shorter, since it is not
    // filled up from the other side.
    end = all.indexOf(target) + Math.ceil(limit / 2);
  }
  const start = Math.max(0, end - limit);
  // `end` may lie beyond the list; `slice` then stops at the last message, and `has_newer` is
  // false.
  return { messages: all.slice(start, end), has_older: start > 0, has_newer: end < all.length };
}

function snapshotOf(
  world: FakeWorld,
  { channel, membership, drafts }: FakeChat,
  limit: number,
): ChannelSnapshot {
  // Members who have not read anything get a record too, with `last_read` 0.
  const reads = channel.members.map(({ user_id }) => world.readOf(channel.cid, user_id));
  return {
    channel,
    membership,
    reads,
    draft: drafts.get(''),
    page: pageOf(world.messagesOf(channel.cid), limit),
  };
}

function threadOf(world: FakeWorld, parent: MessageRecord, limit: number): ThreadSnapshot {
  const { cid, id } = parent;
  const page = pageOf(world.messagesOf(cid, id), limit);
  return { parent, read: world.readOf(cid, ME.id, id), draft: world.chat(cid).drafts.get(id), page };
}

function relate(world: FakeWorld, list: Exclude<keyof RelationsRecord, 'version'>, id: string, on: boolean) {
  // Taking the id out first keeps it from being listed twice when it is switched on again.
  const others = world.relations[list].filter((other) => other !== id);
  world.publish((version) => {
    world.relations = { ...world.relations, [list]: on ? [...others, id] : others, version };
    return { type: 'relations.updated', relations: world.relations };
  });
}

const isMember = (world: FakeWorld, cid: string, id: string) =>
  world.chat(cid).channel.members.some(({ user_id }) => user_id === id);

function pageOfPeople(world: FakeWorld, search: PeopleSearch, isAmong: (id: string) => boolean) {
  const { name, descending, limit, offset = 0 } = search;
  const users = [...world.users.values()]
    .filter((user) => isAmong(user.id) && matcherOf(name)(foldText(user.name)))
    .sort((a, b) => (descending ? -1 : 1) * a.name.localeCompare(b.name));
  return { users: users.slice(offset, offset + limit) };
}

function meets(world: FakeWorld, message: MessageRecord, search: MessageSearch) {
  // `type` falls back to the message's own type, so the comparison below holds when no type is
  // asked for.
  const { cids, member_ids, text, type = message.type, pinned, attachment_types } = search;
  // Previews of links are no files and must not match a search by attachment type.
  const files = (message.attachments ?? []).filter((one) => !isScrapedContent(one));
  return (
    message.type !== 'deleted' &&
    message.type === type &&
    world.chats.has(message.cid) &&
    (!cids || cids.includes(message.cid)) &&
    (!member_ids || member_ids.some((id) => isMember(world, message.cid, id))) &&
    (pinned === undefined || pinned === Boolean(message.pinned_at)) &&
    (!attachment_types || files.some((file) => attachment_types.includes(file.type ?? ''))) &&
    matcherOf(text)(foldText(message.text ?? ''))
  );
}

/**
 * A chat without messages has a `latestAt` of 0 and is placed by when it was created.
 */
const byNewest = (a: FakeChat, b: FakeChat) =>
  (b.latestAt || b.channel.created_at) - (a.latestAt || a.channel.created_at);

export const answers: Answers = {
  getAppSettings: () => ({ settings: {} }),
  queryUsers: (world, search) => pageOfPeople(world, search, (id) => id !== search.except_id),
  queryMembers: (world, search) => pageOfPeople(world, search, (id) => isMember(world, search.cid, id)),
  searchMessages(world, search) {
    const wanted = [...world.messages.values()].filter((message) => meets(world, message, search));
    // `wanted` is a fresh array, so reversing it in place leaves the world alone.
    const { items, next } = paged(search.oldest_first ? wanted : wanted.reverse(), search);
    return { messages: items, next };
  },
  updateUser: (world, { id, set }) => world.setUser({ id, ...set }),
  createDevice: nothing,
  setBlocked: (world, { user_id, blocked }) => relate(world, 'blocked_ids', user_id, blocked),
  setUserMuted: (world, { user_id, muted }) => relate(world, 'muted_ids', user_id, muted),
  setBanned: refuse,
  flagMessage: refuse,

  queryChannels(world, request) {
    const { items, next } = paged([...world.chats.values()].sort(byNewest), request);
    return { channels: items.map((chat) => snapshotOf(world, chat, request.message_limit)), next };
  },
  watchChannel(world, { id, member_ids, name, message_limit }) {
    // Sorting makes the same people lead to the same chat, whatever order they are named in: rose
    // and ben, or ben and rose, both give "ben-rose".
    const others = member_ids?.filter((member) => member !== ME.id).sort() ?? [];
    const cid = id ? `messaging:${id}` : directCid(others.join('-'));
    // Only a request that names members may create a chat; otherwise an unknown one ends in a 404
    // from `world.chat` below.
    if (member_ids && !world.chats.has(cid)) {
      const isDirect = !id && others.length === 1;
      // Passing an id makes `addChat` treat the chat as a group and arrive at the same cid that is
      // looked up below. For a direct chat it must be left out.
      world.addChat(isDirect ? { with: others } : { with: others, name, id: cid.replace('messaging:', '') });
    }
    return snapshotOf(world, world.chat(cid), message_limit);
  },
  updateChannel(world, { cid, ...set }) {
    // A blank value becomes `undefined`, which overwrites the old one and so clears the field.
    // Fields that were not sent stay.
    const values = Object.entries(set).map(([field, value]) => [field, value.trim() || undefined]);
    world.updateChat(cid, Object.fromEntries(values));
  },
  addMembers: (world, { cid, user_ids }) =>
    world.updateChat(cid, { members: [...world.chat(cid).channel.members, ...toMembers(user_ids)] }),
  removeMembers(world, { cid, user_ids }) {
    const members = world.chat(cid).channel.members.filter(({ user_id }) => !user_ids.includes(user_id));
    // The world is what Anna sees, so when she leaves, the whole chat goes, not just her
    // membership.
    if (user_ids.includes(ME.id)) world.removeChat(cid);
    else world.updateChat(cid, { members });
  },
  deleteChannel: (world, { cid }) => world.removeChat(cid),
  updateMembership(world, { cid, ...flags }) {
    const chat = world.chat(cid);
    // Turns each flag into a time, such as `muted: true` into `muted_at` with the present time;
    // `false` clears it.
    const times = Object.entries(flags).map(([flag, on]) => [`${flag}_at`, on ? nowNs() : undefined]);
    world.publish((version) => {
      chat.membership = { ...chat.membership, ...Object.fromEntries(times), version };
      return { type: 'membership.updated', membership: chat.membership };
    });
    // Muting is also kept in the relations, which have an event of their own. The check for
    // `undefined` keeps other flags from unmuting the chat.
    if (flags.muted !== undefined) relate(world, 'muted_cids', cid, flags.muted);
  },
  markRead: (world, { cid, message_id, parent_id }) => world.read(cid, ME.id, message_id, parent_id),
  markUnread(world, { cid, message_id }) {
    const { position } = world.message(message_id);
    // Reading is set back to the message before this one. Messages of a chat have strictly rising
    // times, so this one counts as unread again; if it is the first, 0 makes the whole chat
    // unread.
    const previous = world.messagesOf(cid).findLast((message) => message.position < position);
    world.updateRead(cid, ME.id, {
      last_read: previous?.created_at ?? 0,
      last_read_message_id: previous?.id,
      first_unread_message_id: message_id,
    });
  },
  markDelivered: nothing,
  sendTyping: nothing,
  stopAIResponse(world, { cid }) {
    world.setAIState(cid, 'idle');
    return {};
  },

  queryMessages(world, { cid, parent_id, limit, anchor }) {
    const all = world.messagesOf(cid, parent_id);
    if (!anchor || !('first_unread' in anchor)) return pageOf(all, limit, anchor);
    const read = world.readOf(cid, ME.id, parent_id);
    // A message that was marked unread by hand wins over the oldest unread one. If there is
    // neither, the newest page is given.
    const around = read.first_unread_message_id ?? world.unreadOf(read)[0]?.id;
    return { ...pageOf(all, limit, around ? { around } : undefined), first_unread_message_id: around };
  },
  // Ids that are not known are left out instead of failing the request.
  getMessages: (world, { ids }) => ({ messages: ids.flatMap((id) => world.messages.get(id) ?? []) }),
  sendMessage: (world, { cid, id, content }) => ({
    message: world.messages.get(id) ?? world.say(cid, ME.id, { ...content, id }),
  }),
  updateMessage: (world, { message_id, content }) =>
    world.edit(message_id, {
      text: undefined,
      attachments: undefined,
      mentioned_user_ids: undefined,
      ...content,
    }),
  deleteMessage: (world, { message_id, mode }) =>
    mode === 'hard'
      ? world.remove(message_id)
      : world.delete(message_id, mode === 'for_me' ? { deleted_for_me: true } : {}),
  setPinned: (world, { message_id, pinned }) =>
    world.updateMessage(message_id, {
      pinned_by_id: pinned ? ME.id : undefined,
      pinned_at: pinned ? nowNs() : undefined,
    }),
  markPlayed: (world, { message_id }) =>
    world.updateMessage(message_id, { played_by: [{ user_id: ME.id, created_at: nowNs() }] }),
  sendAction: () => ({}),
  addReaction(world, { message_id, type, enforce_unique }) {
    // `react` stores a new list each time, so this loop goes on over the one from before. Each
    // replaced reaction gets its own event ahead of the new one.
    const replaced = enforce_unique ? (world.message(message_id).reactions ?? []) : [];
    for (const old of replaced) if (old.user_id === ME.id) world.react(message_id, ME.id, old.type, false);
    world.react(message_id, ME.id, type);
  },
  deleteReaction: (world, { message_id, type }) => world.react(message_id, ME.id, type, false),
  queryReactions(world, { message_id, oldest_first, type, ...page }) {
    const { reactions = [] } = world.message(message_id);
    const wanted = reactions.filter((each) => !type || each.type === type);
    const { items, next } = paged(oldest_first ? wanted : wanted.reverse(), page);
    return { reactions: items, next };
  },

  // Publishes no event; the poll gets into the chat when a message with its `poll_id` is sent.
  createPoll: ({ polls }, { cid, id, poll }) => ({ poll: polls.create(cid, ME.id, { ...poll, id }) }),
  castPollVote: ({ polls }, { poll_id, option_id }) => polls.vote(poll_id, ME.id, option_id),
  // Without `option_id` this takes back the comment.
  removePollVote: ({ polls }, { poll_id, option_id }) => polls.takeBack(poll_id, ME.id, option_id),
  addPollAnswer: ({ polls }, { poll_id, text }) => polls.comment(poll_id, ME.id, text),
  addPollOption: ({ polls }, { poll_id, text }) => polls.suggest(poll_id, text),
  closePoll: ({ polls }, { poll_id }) => polls.update(poll_id, { is_closed: true }),
  queryPollVotes({ polls }, { poll_id, answers, option_id, ...page }) {
    // Comments are the votes without an option: `answers` true picks those, false the votes for
    // options. Reading through `get` keeps the names of an anonymous poll hidden.
    const ofKind = polls.get(poll_id).votes.filter((vote) => answers === !vote.option_id);
    const { items, next } = paged(
      ofKind.filter((vote) => !option_id || vote.option_id === option_id).reverse(),
      page,
    );
    return { votes: items, next };
  },

  queryThreads(world, request) {
    // A message becomes a thread with its first reply; a count of 0 or none is left out.
    const parents = [...world.messages.values()].filter(({ reply_count }) => reply_count);
    const { items, next } = paged(parents.reverse(), request);
    return { threads: items.map((parent) => threadOf(world, parent, request.message_limit)), next };
  },
  getThread: (world, { parent_id, message_limit }) =>
    threadOf(world, world.message(parent_id), message_limit),

  saveDraft: (world, { cid, message, parent_id, follows }) =>
    world.saveDraft(cid, message, parent_id, follows),
  // Nothing is fetched: the title comes from the address alone, and one that `URL` cannot parse
  // makes the request fail.
  readLink: (_, { url }) => ({
    og_scrape_url: url,
    title: `The page at ${new URL(url).host}`,
    text: 'A few words about what there is to read.',
    image_url: picture(url.length, 1200, 630),
  }),

  setReminder(world, { message_id, remind_at }) {
    const known = world.reminders.get(message_id);
    const fresh = {
      channel_cid: world.message(message_id).cid,
      message_id,
      user_id: ME.id,
      created_at: nowNs(),
    };
    // Setting it again keeps the first `created_at` but replaces `remind_at`, so a request without
    // a time clears the earlier one.
    const reminder = { ...(known ?? fresh), remind_at, updated_at: nowNs() };
    world.reminders.set(message_id, reminder);
    world.publish(() => ({ type: known ? 'reminder.updated' : 'reminder.created', reminder }));
  },
  deleteReminder(world, { message_id }) {
    // Fetched before the deletion because the event carries the whole reminder; if there is none,
    // the request fails with a 404 and nothing is published.
    const reminder = found(world.reminders.get(message_id), 'reminder');
    world.reminders.delete(message_id);
    world.publish(() => ({ type: 'reminder.deleted', reminder }));
  },
  queryReminders(world, request) {
    const { items, next } = paged([...world.reminders.values()], request);
    return { reminders: items, next };
  },
};
