/*
 * Sends operations to a running server as different people and checks which are refused, and how.
 * Each test starts a fresh family in which Ann, Ben and Cleo share one group, and opens further
 * chats as needed. One builder supplies a valid request for every operation; the tests send these
 * with another token, caller or field, so that the change is what gets refused. Steps within a
 * test build on each other: blocks, removals and deletions alter what the later requests meet.
 */
import { OPERATIONS_PATH, type OperationName, type PollRecord, type RequestOf } from '../../clients/protocol';
import { connect, type TestPerson } from '../testing';
import { PushReceiver } from '../testing/FakePushService';
import { type Family, OPEN_POLL, startFamily } from '../testing/family';

/**
 * One entry for each operation name, with that operation's own request type. An operation added to
 * the protocol without a request here fails the type check, so the loops over all requests cannot
 * miss it.
 */
type Requests = { [Name in OperationName]: RequestOf<Name> };

/** A sound request for every operation, aimed at this chat and message. */
function requestsAt(cid: string, message_id: string, userId: string, poll?: PollRecord): Requests {
  const content = { text: 'Hello' };
  const poll_id = poll?.id ?? 'none';
  const option_id = poll?.options[0]?.id ?? 'none';
  return {
    getAppSettings: {},
    queryUsers: { limit: 10, name: '', offset: 0, except_id: userId },
    queryMembers: { cid, name: '', descending: false, limit: 10, offset: 0 },
    searchMessages: { cids: [cid], text: 'e', pinned: false, attachment_types: ['file'], limit: 10 },
    updateUser: { id: userId, set: { image: '/files/a/b.png' } },
    createDevice: new PushReceiver('webpush').device,
    setBlocked: { user_id: userId, blocked: true },
    setUserMuted: { user_id: userId, muted: true },
    setBanned: { user_id: userId, banned: true },
    flagMessage: { message_id },
    queryChannels: { limit: 10, message_limit: 10, next: '999999' },
    watchChannel: { id: cid.replace('messaging:', ''), reopen: true, message_limit: 10 },
    updateChannel: { cid, name: 'Ours' },
    addMembers: { cid, user_ids: [userId] },
    removeMembers: { cid, user_ids: [userId] },
    deleteChannel: { cid },
    updateMembership: { cid, pinned: true },
    markRead: { cid, message_id },
    markUnread: { cid, message_id },
    markDelivered: { latest: [{ cid, message_id }] },
    sendTyping: { cid, type: 'typing.start' },
    stopAIResponse: { cid },
    queryMessages: { cid, limit: 10, anchor: { around: message_id } },
    getMessages: { cid, ids: [message_id] },
    sendMessage: { cid, id: 'new', content },
    updateMessage: { message_id, content },
    deleteMessage: { message_id, mode: 'soft' },
    setPinned: { message_id, pinned: true },
    markPlayed: { message_id },
    sendAction: { message_id, action: { do: 'it' } },
    addReaction: { message_id, type: 'like', enforce_unique: true },
    deleteReaction: { message_id, type: 'like' },
    queryReactions: { message_id, limit: 10 },
    createPoll: { cid, id: 'new', poll: OPEN_POLL },
    castPollVote: { poll_id, option_id },
    removePollVote: { poll_id, option_id },
    addPollAnswer: { poll_id, text: 'Hello' },
    addPollOption: { poll_id, text: 'Hello' },
    closePoll: { poll_id },
    queryPollVotes: { poll_id, answers: false, option_id, limit: 10 },
    queryThreads: { limit: 10, message_limit: 10 },
    getThread: { parent_id: message_id, message_limit: 10 },
    saveDraft: { cid, message: content },
    readLink: { url: 'http://127.0.0.1/' },
    setReminder: { message_id, remind_at: 1 },
    deleteReminder: { message_id },
    queryReminders: { limit: 10 },
  };
}

/**
 * Takes any body, so that malformed ones can be sent too, and gives back status and body even for
 * a refusal, where `server.call` rejects.
 */
const post = ({ server }: Family, token: string, name: string, request: unknown) =>
  server.request(`${OPERATIONS_PATH}/${name}`, token, request);

/**
 * The whole answer is compared: the body may hold nothing but an error ending in a full stop, so a
 * refusal that also carried data would fail.
 */
async function expectRefused<Name extends OperationName>(
  family: Family,
  person: TestPerson,
  name: Name,
  request: RequestOf<Name>,
  status = 403,
) {
  const answer = await post(family, person.chatToken, name, request);
  expect(answer, name).toEqual({ status, body: { error: expect.stringMatching(/\.$/) } });
}

test('a stranger, a waiting person, a removed one and a forger can do nothing', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say } = family;
  const requests = requestsAt(cid, (await say(ann, 'Private')).id, ann.id);
  // Cleo's token works here, so its later refusal comes from her removal and not from a bad token.
  await server.call(cleo, 'getAppSettings', {});
  await server.remove(cleo);
  // Ann's header and claims with Ben's signature: every part is genuine, only the combination is
  // not.
  const forged = ann.chatToken.replace(/[^.]+$/, ben.chatToken.split('.')[2]!);
  // Again three parts, but the header names no algorithm and nothing follows the last dot.
  const unsigned = `${Buffer.from('{"alg":"none"}').toString('base64url')}.${ann.chatToken.split('.')[1]}.`;

  // Dan has joined but was not admitted, so his session is all he can offer as a token. Each of
  // the five tokens meets every operation, aimed at Ann's real message.
  for (const chatToken of ['', (await server.join('Dan')).session, cleo.chatToken, forged, unsigned]) {
    for (const [name, request] of Object.entries(requests)) {
      expect((await post(family, chatToken, name, request)).status, name).toBe(401);
    }
    const { frames } = await connect(server, { ...ann, chatToken });
    expect(frames).toEqual([{ type: 'refused', error: expect.any(String) }]);
  }
});

test('a person who is removed while they write leaves nothing behind', async () => {
  const { server, ben, cid } = await startFamily();
  const { tokens, db, circle } = server.server!.context;
  // Bound before the spy takes its place, so that the replacement can call the real check with the
  // right `this`.
  const authenticate = tokens.authenticate.bind(tokens);
  vi.spyOn(tokens, 'authenticate').mockImplementationOnce(async (request) => {
    const caller = await authenticate(request);
    // Ben is removed after his token has passed and before his draft is stored. Without an await
    // the request goes on at once, so a check made only at its beginning would let the draft
    // through.
    void db.write(() => circle.remove(ben.id));
    return caller;
  });
  const draft = server.call(ben, 'saveDraft', { cid, message: { text: 'Dear' } });
  await expect(draft).rejects.toMatchObject({ status: 401 });
  expect(db.all('SELECT * FROM drafts')).toEqual([]);
});

test.each(['a member of another chat', 'a former member'])(
  '%s can neither read nor touch a chat',
  async (who) => {
    const family = await startFamily();
    const { server, ann, ben, cleo, say, startChat, watch } = family;
    const cid = await startChat(who === 'a former member' ? [ann, ben, cleo] : [ann, ben], 'private');
    await server.call(ann, 'removeMembers', { cid, user_ids: [cleo.id] });
    const { id } = await say(ann, 'Private', cid);
    const poll = await family.ask(ann, {}, cid);
    const before = await watch(ann, cid);

    // These four answer Cleo without a refusal. They are kept out of the loop, and their answers
    // are searched for private words further down.
    const { markDelivered, deleteReminder, queryChannels, queryThreads, ...requests } = requestsAt(
      cid,
      id,
      cleo.id,
      poll,
    );
    for (const [name, request] of Object.entries(requests)) {
      // Keeps the requests that name the chat, its message or its poll; `getAppSettings`, for one,
      // has no such target. `flagMessage` is refused with 403 even to a member, as the next test
      // shows, so the 404 expected here does not fit it.
      if (name === 'flagMessage' || !/private|message_id|parent_id|poll_id/.test(JSON.stringify(request)))
        continue;
      // A 403 would confirm that the chat exists.
      await expectRefused(family, cleo, name as OperationName, request, 404);
    }
    // Listing herself among the members of an existing chat must not let Cleo in.
    const asMember = { id: 'private', member_ids: [ann.id, ben.id, cleo.id], message_limit: 10 };
    await expectRefused(family, cleo, 'watchChannel', asMember, 404);
    // Cleo belongs to the chat she writes to, but the parent lies in the private one. A check of
    // the chat alone would accept this.
    const reply = { cid: family.cid, id: 'reply', content: { text: 'Hi', parent_id: id } };
    await expectRefused(family, cleo, 'sendMessage', reply, 404);
    await say(ann, { text: 'Private too', parent_id: id }, cid);
    const harmless = [
      await server.call(cleo, 'markDelivered', markDelivered),
      await server.call(cleo, 'deleteReminder', deleteReminder),
      await server.call(cleo, 'queryChannels', queryChannels),
      await server.call(cleo, 'queryThreads', queryThreads),
      await server.call(cleo, 'searchMessages', { member_ids: [ann.id], limit: 10 }),
      await server.call(cleo, 'queryMessages', { cid: family.cid, parent_id: id, limit: 10 }),
    ];
    // Ignoring case, this catches the texts 'Private' and 'Private too' as well as the id of the
    // chat.
    expect(JSON.stringify(harmless)).not.toMatch(/private/i);
    expect((await watch(ann, cid)).channel).toEqual(before.channel);
  },
);

test('a member may not do what belongs to the author, the creator, a group or nobody', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say, startChat } = family;
  // The message and the poll are Ann's. Ben is in the same group, so he fails for not being their
  // author and not for being outside.
  const inGroup = requestsAt(cid, (await say(ann, 'Mine')).id, ann.id, await family.ask(ann));
  const names = [
    'updateMessage',
    'deleteMessage',
    'deleteChannel',
    'closePoll',
    'updateUser',
    'setBanned',
    'flagMessage',
    'sendAction',
  ] as const;
  for (const name of names) await expectRefused(family, ben, name, inGroup[name]);
  await expectRefused(family, ben, 'deleteMessage', { ...inGroup.deleteMessage, mode: 'hard' });
  // This is Ben's own record, so the 400 concerns what he sets and not whom he sets it for.
  const renamed = { id: ben.id, set: { image: '', name: 'Ann' } };
  await expectRefused(family, ben, 'updateUser', renamed, 400);

  const direct = requestsAt(await startChat([ann, ben]), 'none', ben.id);
  for (const name of ['updateChannel', 'addMembers', 'removeMembers'] as const) {
    await expectRefused(family, ann, name, direct[name]);
  }
  // Cleo is among these members, so it is the id that is refused. The request after it carries no
  // id but leaves her out of the chat she asks for, and gets 403.
  const taken = { id: '!members-theirs', member_ids: [cleo.id, ann.id], message_limit: 0 };
  await expectRefused(family, cleo, 'watchChannel', taken, 400);
  await expectRefused(family, cleo, 'watchChannel', { member_ids: [ann.id, ben.id], message_limit: 0 });

  const waiting = await server.join('Dan');
  await server.remove(cleo);
  for (const { id } of [waiting, cleo]) {
    await expectRefused(family, ann, 'watchChannel', { member_ids: [ann.id, id], message_limit: 0 }, 404);
  }
  await expectRefused(family, ann, 'addMembers', { cid, user_ids: [waiting.id] }, 404);
  const { users } = await server.call(ann, 'queryUsers', { limit: 10 });
  expect(users.map(({ name }) => name)).toEqual(['Ann', 'Ben']);
});

test('a blocked person reaches the blocker in groups only', async () => {
  const family = await startFamily();
  const { server, ann, ben, say, startChat } = family;
  const cid = await startChat([ann, ben]);
  // The message is Ben's own, so `updateMessage` is refused because of the block and not because
  // of the author. Both message and poll have to exist before the block, which stops Ben from
  // writing here.
  const requests = requestsAt(
    cid,
    (await say(ben, 'Before', cid)).id,
    ben.id,
    await family.ask(ann, {}, cid),
  );
  await server.call(ann, 'setBlocked', requests.setBlocked);
  const blocker = await connect(server, ann);

  const onPolls = ['createPoll', 'castPollVote', 'addPollAnswer', 'addPollOption'] as const;
  for (const name of ['sendMessage', 'updateMessage', 'addReaction', 'setPinned', ...onPolls] as const) {
    await expectRefused(family, ben, name, requests[name]);
  }
  // Typing is not refused like the writes above, so the check is on the frames at Ann's connection
  // instead.
  await server.call(ben, 'sendTyping', requests.sendTyping);
  expect((await blocker.drain()).frames).toHaveLength(1);
  await say(ben, 'In the group');

  await server.call(ann, 'setBlocked', { user_id: ben.id, blocked: false });
  await say(ben, 'After', cid);
});

test('a frozen chat takes no message, and slow mode one at a time', async () => {
  const { server, ann, ben, say, pass } = await startFamily();
  const { db } = server.server!.context;
  await db.write(() => db.run('UPDATE channels SET cooldown = 1800'));
  await say(ann, 'One');
  // Ben can write right after Ann: the wait is counted for each person and not for the chat.
  await say(ben, 'One');
  await expect(say(ann, 'Two')).rejects.toThrow('Slow mode');
  await pass(0.5);
  await say(ann, 'Two');
  await db.write(() => db.run('UPDATE channels SET frozen = 1'));
  // Ben last wrote before the pause that let Ann write again, so slow mode cannot be the reason
  // for this refusal.
  await expect(say(ben, 'Two')).rejects.toMatchObject({ status: 403 });
});

test('a wrong type in any field of any operation is refused with a sentence', async () => {
  const family = await startFamily();
  const { ann, ben, cid, say } = family;
  for (const [name, request] of Object.entries(requestsAt(cid, (await say(ann, 'Hello')).id, ben.id))) {
    // Each field in turn gets two bad values while the others stay sound. `[[1]]` is wrong even
    // where a list of ids is due; the other is 7 for a string and 'x' for the rest. So `limit: 10`
    // goes out once as `[[1]]` and once as 'x'.
    const wrong = Object.entries(request).flatMap(([field, value]) =>
      [[[1]], typeof value === 'string' ? 7 : 'x'].map((bad) => ({ ...request, [field]: bad })),
    );
    for (const body of [null, 7, ...wrong]) {
      const answer = await post(family, ann.chatToken, name, body);
      const refusal = { status: 400, body: { error: expect.stringMatching(/^[A-Z].*\.$/) } };
      expect(answer, `${name} ${JSON.stringify(body)}`).toEqual(refusal);
    }
  }
});

test('a message carries nothing that could harm those who open it', async () => {
  const family = await startFamily();
  const { server, ann, cid, say } = family;
  // Schemes other than the web's, another host without a scheme, a path outside the files, and
  // ways to climb out of them, with plain and percent-encoded dots. URL parsers read a backslash
  // like a slash and drop line breaks, so those spellings have to be refused too.
  const addresses = [
    'javascript:alert(1)',
    'data:text/html,x',
    'file:///etc/passwd',
    '//evil.example/a',
    '/api/me',
    '/files/../api/me',
    '/files/%2e%2e/api/me',
    '/files/\\evil',
    'ht\ntps://a.example',
  ];
  for (const address of addresses) {
    for (const field of ['asset_url', 'image_url', 'thumb_url', 'title_link', 'og_scrape_url']) {
      await expect(say(ann, { attachments: [{ [field]: address }] }), address).rejects.toMatchObject({
        status: 400,
      });
    }
    await expectRefused(family, ann, 'updateUser', { id: ann.id, set: { image: address } }, 400);
    await expectRefused(family, ann, 'updateChannel', { cid, image: address }, 400);
  }
  for (const content of [{ text: ' ' }, { text: 'x'.repeat(5001) }, { attachments: Array(11).fill({}) }]) {
    await expect(say(ann, content)).rejects.toMatchObject({ status: 400 });
  }
  const picture = { type: 'image', image_url: '/files/a/my%20cat.png?oh=1&ow=2' };
  // Such claims do not make the message fail. It is stored with Ann's id, the type 'regular' and
  // the picture without `actions`, while the encoded space and the query in the address stay as
  // written.
  const claims = { user_id: 'other', type: 'system', attachments: [{ ...picture, actions: [] }] };
  const sent = await say(ann, claims);
  expect([sent.user_id, sent.type, sent.attachments]).toEqual([ann.id, 'regular', [picture]]);
  // As a key of a plain object, `__proto__` reaches the prototype instead of making an entry, so
  // it is no usable name for a reaction.
  const reaction = { message_id: sent.id, type: '__proto__', enforce_unique: false };
  await expect(server.call(ann, 'addReaction', reaction)).rejects.toMatchObject({ status: 400 });
});

test('only its creator can empty a group, at once or one by one', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say, texts, startChat } = family;
  await say(ann, 'Kept');
  await expectRefused(family, ben, 'removeMembers', { cid, user_ids: [ann.id, ben.id, cleo.id] });
  await server.call(ben, 'removeMembers', { cid, user_ids: [ann.id] });
  // With Ann gone only Ben and Cleo are left, so removing Cleo would leave Ben alone with the
  // group. He may still leave, and Cleo keeps the messages.
  await expectRefused(family, ben, 'removeMembers', { cid, user_ids: [cleo.id] });
  await server.call(ben, 'removeMembers', { cid, user_ids: [ben.id] });
  expect(await texts(cleo)).toEqual(['Kept']);
  await server.call(ann, 'removeMembers', { cid: await startChat([ann, ben], 'ours'), user_ids: [ben.id] });
});

test('a direct chat takes no name, and a blocked person cannot make it anew', async () => {
  const family = await startFamily();
  const { server, ann, ben } = family;
  const request = { member_ids: [ben.id, ann.id], name: 'Read this', message_limit: 0 };
  const { channel } = await server.call(ben, 'watchChannel', request);
  expect(channel.name).toBeUndefined();
  await server.call(ann, 'setBlocked', { user_id: ben.id, blocked: true });
  // The block does not keep Ben from deleting the chat. The request that opened it before would
  // now start a new one, and is refused to him but not to Ann.
  await server.call(ben, 'deleteChannel', { cid: channel.cid });
  await expectRefused(family, ben, 'watchChannel', request);
  await server.call(ann, 'watchChannel', request);
});

test('a blocked person cannot make a group of just the two, in any way', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, startChat } = family;
  // Both groups have to exist before the block. Each is one step from holding just the two: one by
  // adding Ann, the other by removing Cleo.
  const alone = await startChat([ben], 'alone');
  const three = await startChat([ben, ann, cleo], 'three');
  await server.call(ann, 'setBlocked', { user_id: ben.id, blocked: true });
  const group = { id: 'new', name: 'Read this', member_ids: [ben.id, ann.id], message_limit: 0 };
  await expectRefused(family, ben, 'watchChannel', group);
  await expectRefused(family, ben, 'addMembers', { cid: alone, user_ids: [ann.id] });
  await expectRefused(family, ben, 'removeMembers', { cid: three, user_ids: [cleo.id] });
  const { channels } = await server.call(ann, 'queryChannels', { limit: 9, message_limit: 0 });
  // Ann still has the family's group and 'three', with three members each. A refused request that
  // took effect all the same would show in these counts.
  expect(channels.map(({ channel }) => channel.members.length)).toEqual([3, 3]);
  await server.call(ann, 'removeMembers', { cid: three, user_ids: [cleo.id] });
});

test('nobody finds out whether two others have a direct chat', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, startChat } = family;
  const cid = await startChat([ann, ben]);
  const id = cid.replace('messaging:', '');
  const asks = [{}, { reopen: true }, { member_ids: [cleo.id] }, { member_ids: [ann.id, ben.id] }];
  const answers = () =>
    Promise.all(
      asks.map((ask) => post(family, cleo.chatToken, 'watchChannel', { id, message_limit: 0, ...ask })),
    );
  const whileItExists = await answers();
  await server.call(ann, 'deleteChannel', { cid });
  // Status and body must both be the same as before. Even another wording of the refusal would
  // tell Cleo that the chat was there.
  expect(await answers()).toEqual(whileItExists);
});

test("a picture of a person or a chat is one's own upload", async () => {
  const family = await startFamily();
  const { server, ann, ben, cid } = family;
  const [own, others] = [await server.upload(ben), await server.upload(ann)];
  // The path begins in the folder of Ben's upload, then climbs out and down to Ann's file.
  // Comparing only its beginning would take it for his own.
  const detour = own.replace('list.txt', `../..${others}`);
  for (const image of ['https://tracker.example/a.png', others, detour]) {
    await expectRefused(family, ben, 'updateUser', { id: ben.id, set: { image } });
    await expectRefused(family, ben, 'updateChannel', { cid, image });
  }
  for (const image of [own, '']) await server.call(ben, 'updateUser', { id: ben.id, set: { image } });
});
