/*
 * Types into a composer opened on a test chat, picks from its suggestion lists and checks what the
 * service is then asked to send. A "|" in a typed text marks the caret and is taken out before the
 * text is stored. Each test opens its own composer, so no text, mention or command passes from one
 * to the next. Mentions are checked on the sent content and not on the composer, because a choice
 * counts only while its name still stands in the text.
 */
import { directCid, FAMILY_CID, makeMessage } from '../testing';
import { MessageComposer } from './MessageComposer';
import { chooseFirst, openComposer, suggested, type } from './testing/writing';

// Blanks may belong to a query, so "grandma r" still finds Rose, while "Max is late" fits no name
// and gives undefined, not an empty list. An "@" right behind "ben" opens nothing, though one
// right behind "你好" does. A "/" counts only at the start of the text.
test.each([
  ['@', ['ben', 'rose', 'otto', 'max', 'zoe', '@channel', '@here']],
  ['Hello @grandma r', ['rose']],
  ['(@ber', ['ben', 'zoe']],
  ['你好@ros', ['rose']],
  ['好，@ros', ['rose']],
  ['@zoe o’neill-', ['zoe']],
  ['@he', ['@here']],
  ['@o', ['otto', 'zoe']],
  ['@a', undefined],
  ['ask @ot| about it', ['otto']],
  ['/', ['mute', 'unmute']],
  ['/UN', ['unmute']],
  ['@.*', undefined],
  ['@Max is late', undefined],
  ['ben@', undefined],
  ['meet @ ', undefined],
  ['either /m', undefined],
  ['at 12:30', undefined],
  ['fine :D', undefined],
  ['https://ex', undefined],
])('"%s" suggests %j in the same turn', async (typed, ids) => {
  const { composer } = await openComposer();
  type(composer, typed);
  // Nothing is awaited between typing and these checks, so a text or list that came a turn later
  // would fail them.
  expect(composer.textComposer.state.getLatestValue().text).toBe(typed.replace('|', ''));
  expect(suggested(composer)?.map(({ id }) => id)).toEqual(ids);
});

test('a direct chat offers the other person only, with the typed part marked', async () => {
  const { composer } = await openComposer(undefined, directCid('rose'));
  type(composer, '@');
  expect(suggested(composer)).toHaveLength(1);
  type(composer, '@r');
  expect(suggested(composer)).toMatchObject([
    { tokenizedDisplayName: { token: 'R', parts: ['Grandma ', 'R', 'ose'] } },
  ]);
});

test('a chosen mention is sent only while it stands in the text', async () => {
  const { composer, service } = await openComposer();
  type(composer, 'ask @zo| now');
  await chooseFirst(composer);
  // toEqual overlooks a key held as undefined, so the state may still name its command, but a list
  // left open would fail here.
  expect(composer.textComposer.state.getLatestValue()).toEqual({ text: "ask @Zoë O'Neill-Berg now" });
  type(composer, `${composer.textComposer.text} @max`);
  await chooseFirst(composer);
  type(composer, composer.textComposer.text.replace('@Max ', '@Maximilian'));
  await composer.send();
  expect(service.callsOf('sendMessage')[0]?.content.mentioned_user_ids).toEqual(['zoe']);
});

test.each([
  ['@chan', { mentioned_channel: true }],
  ['@her', { mentioned_here: true }],
])('"%s" is completed to a mention of everybody, which outlasts an edit', async (typed, fields) => {
  const { channel, composer, service } = await openComposer();
  type(composer, typed);
  await chooseFirst(composer);
  await composer.send();
  expect(service.callsOf('sendMessage')[0]?.content).toMatchObject(fields);

  const sent = channel.messagePaginator.latestMessage!;
  // This composer starts from the sent message, so its mentions are rebuilt from the message's
  // fields and not from a choice in a list.
  const editor = new MessageComposer({
    client: channel.getClient(),
    composition: sent,
    compositionContext: sent,
  });
  type(editor, `${editor.textComposer.text} dinner is ready`);
  await editor.send();
  expect(service.callsOf('updateMessage')[0]?.content).toMatchObject(fields);
});

test('a role and a group that an app offers are mentioned too, and outlast an edit', async () => {
  const { channel, composer, service } = await openComposer();
  const fields = { mentioned_roles: ['cooks'], mentioned_group_ids: ['g1'] };
  // The "@" has to be typed first: handleSelect replaces what was typed at the caret, and without
  // a trigger there it would drop the choice.
  type(composer, '@');
  await composer.textComposer.handleSelect({ id: 'cooks', mentionType: 'role', name: 'cooks' });
  type(composer, `${composer.textComposer.text}@`);
  await composer.textComposer.handleSelect({ id: 'g1', mentionType: 'user_group', name: 'Cousins' });
  await composer.send();
  expect(service.callsOf('sendMessage')[0]?.content).toMatchObject({ text: '@cooks @Cousins', ...fields });

  const sent = channel.messagePaginator.latestMessage!;
  const editor = new MessageComposer({
    client: channel.getClient(),
    composition: sent,
    compositionContext: sent,
  });
  // A message gives no names for its groups, so the edit finds no group in the text. It then
  // leaves that field out, and the value of the edited message remains.
  type(editor, `${editor.textComposer.text} dinner?`);
  await editor.send();
  expect(service.callsOf('updateMessage')[0]?.content).toMatchObject(fields);
});

test('an ending right behind a name leaves the mention alone, where a script writes it so', async () => {
  const { composer, service } = await openComposer();
  for (const name of ['太郎', 'Ann']) {
    type(composer, `${composer.textComposer.text}@`);
    await composer.textComposer.handleSelect({ id: name, mentionType: 'role', name });
  }
  // Behind "太郎" comes "さ", a letter without capitals, which may be an ending. Behind "Ann" comes
  // "a", which makes it another word.
  type(composer, '@太郎さん @Anna');
  await composer.send();
  expect(service.callsOf('sendMessage')[0]?.content.mentioned_roles).toEqual(['太郎']);
});

test('emoji are found by short name, page by page, and an older query never wins', async () => {
  const { composer } = await openComposer();
  type(composer, ':he');
  await expect.poll(() => suggested(composer)).toHaveLength(25);
  // Called without a query, search loads the next page of the same one: 25 results become 50.
  await composer.textComposer.state.getLatestValue().suggestions?.searchSource.search();
  expect(suggested(composer)).toHaveLength(50);
  type(composer, 'Well done :ta');
  // Typed with no wait after ":ta", whose search may still be running. Its results must not
  // replace the single one for ":tada".
  type(composer, 'Well done :tada');
  await expect.poll(() => suggested(composer)).toEqual([{ id: 'tada', name: 'tada', native: '🎉' }]);
  await chooseFirst(composer);
  expect(composer.textComposer.text).toBe('Well done 🎉 ');
});

test('a command needs a text, and travels in front of it', async () => {
  const { composer, service, client } = await openComposer();
  type(composer, '/mu');
  await chooseFirst(composer);
  // Choosing the command has cut "/mu" from the text, so nothing is left to send until something
  // is typed behind it.
  expect(composer).toMatchObject({ compositionIsEmpty: true, hasSendableData: false });
  await expect(composer.send()).rejects.toThrow('Command not ready');
  expect(client.notifications.notifications).toMatchObject([{ type: 'validation:command:send:unready' }]);
  type(composer, '@max');
  await chooseFirst(composer);
  await composer.send();
  expect(service.callsOf('sendMessage')[0]?.content).toMatchObject({
    text: '/mute @Max',
    mentioned_user_ids: ['max'],
  });
  expect(composer.textComposer.command).toBeUndefined();
});

test('a command is refused while quoting, and the user is told', async () => {
  const { composer, client } = await openComposer();
  composer.setQuotedMessage(makeMessage());
  type(composer, '/mu');
  await chooseFirst(composer);
  // The refusal comes before the text is touched, so the typed "/mu" stays.
  expect(composer.textComposer).toMatchObject({ text: '/mu', command: undefined });
  expect(client.notifications.notifications).toMatchObject([{ metadata: { reason: 'quoted_message' } }]);
});

test('typing is announced once for each message, and its end only when none is sent; moving the caret changes nothing', async () => {
  const { composer, service } = await openComposer();
  for (const text of ['H', 'Hi', 'Hi!']) type(composer, text);
  const before = composer.editingAuditState.getLatestValue();
  type(composer, 'H|i!');
  // toBe compares identity: a caret move that opens or closes no list must not publish a new state
  // at all.
  expect(composer.editingAuditState.getLatestValue()).toBe(before);
  await composer.send();
  type(composer, 'And');
  composer.clear();
  // The three changes up to "Hi!" give the first start, "And" gives the second, and clearing gives
  // the stop. Sending adds no stop of its own.
  await expect
    .poll(() => service.callsOf('sendTyping'))
    .toEqual(['start', 'start', 'stop'].map((signal) => ({ cid: FAMILY_CID, type: `typing.${signal}` })));
});
