/*
 * Runs message composers against a simulated service and checks both what stays in them and what
 * was asked of the service. The tests open the composer of a channel, and those about edits build
 * a second one on an existing message. They then type, make the service fail, hold or go offline,
 * and send. Sending empties a composer synchronously, so several tests look at it before they
 * await the promise. What arrives from the service arrives later, hence the polling.
 */
import type { Whole } from '../../protocol';
import type { ChatChannel } from '../channels/ChatChannel';
import type { Message } from '../records';
import { FAMILY_CID, makeAttachment, makeLocalAttachment, makeMessage } from '../testing';
import { composeEdit, composeMessage, type Written } from './composition';
import { MessageComposer } from './MessageComposer';
import { openComposer, type } from './testing/writing';

/**
 * The end of the channel's own list, not of what the service stores, so a message whose sending
 * failed is found here too.
 */
const newestOf = (channel: ChatChannel) => channel.messagePaginator.state.getLatestValue().items!.at(-1)!;

async function openEdit() {
  const setup = await openComposer();
  const { service, client, channel } = setup;
  const { id } = service.say(FAMILY_CID, 'anna', {
    text: 'Lunch at one',
    attachments: [makeAttachment.file()],
  });
  // The message reaches the list by an event. Without the wait, `newestOf` could still return the
  // one before it, and the editor would edit the wrong message.
  await expect.poll(() => newestOf(channel).id).toBe(id);
  const message = newestOf(channel);
  // With a message as its context the composer gets no `DraftSync`, unlike the composer of a
  // channel or thread.
  const editor = new MessageComposer({ client, composition: message, compositionContext: message });
  return { ...setup, editor, message };
}

test('a failed send empties the composer and keeps text and quote in the list', async () => {
  const { composer, service, channel, client } = await openComposer();
  const quoted = newestOf(channel);
  composer.setQuotedMessage(quoted);
  type(composer, '  I will \n');
  service.fail('sendMessage');
  // Not awaited yet: `sendNew` hands the message over and empties the composer before its first
  // `await`, so the next line already finds it empty.
  const sending = composer.send();
  expect(composer.compositionIsEmpty).toBe(true);
  await expect(sending).rejects.toThrow('Something went wrong.');
  expect(newestOf(channel)).toMatchObject({ status: 'failed', text: 'I will', quoted_message_id: quoted.id });
  expect(client.notifications.notifications).toMatchObject([{ type: 'api:message:send:failed' }]);
});

test("what an app sets on one composer outlasts its screens, and the service's limits still arrive", async () => {
  const { channel, client, composer, leave } = await openComposer();
  const { text } = composer.configState.getLatestValue();
  // `partialNext` replaces `text` as a whole, so the present values are spread into it; otherwise
  // the other text settings would be lost.
  composer.configState.partialNext({ polls: { enabled: false }, text: { ...text, enabled: false } });
  channel.configState.partialNext({ availableCommands: [{ id: 'roll', name: 'roll' }] });
  leave();
  client.settings.partialNext({ commands: [], max_message_length: 7 });
  onTestFinished(composer.registerSubscriptions());
  await channel.pin();
  expect(composer.configState.getLatestValue()).toMatchObject({
    polls: { enabled: false },
    text: { enabled: false, maxLengthOnSend: 7 },
  });
  // Neither the empty command list in the settings nor the answer to `pin` displaces the commands
  // that were set on the channel.
  expect(channel.configState.getLatestValue().availableCommands).toMatchObject([{ name: 'roll' }]);

  // A later change of the shared configuration gets through where the composer has no value of its
  // own: the limit goes from 7 to 5, while polls stay disabled.
  client.config.setConfig('messageComposer', { polls: { enabled: true }, text: { maxLengthOnSend: 5 } });
  expect(composer.configState.getLatestValue()).toMatchObject({
    polls: { enabled: false },
    text: { maxLengthOnSend: 5 },
  });
});

test('a failed edit comes back into the composer, and a saved one ends the editing', async () => {
  const { editor, service, channel, message } = await openEdit();
  type(editor, 'Lunch at two');
  // Attachments are removed by their local id, which the manager's entries carry in
  // `localMetadata`.
  editor.attachmentManager.removeAttachments([editor.attachmentManager.attachments[0]!.localMetadata.id]);
  const mend = service.fail('updateMessage');
  await expect(editor.send()).rejects.toThrow();
  // `saveEdit` had emptied the composer. As no other edit was begun before the failure, `takeBack`
  // loads the text and the edited message again.
  expect(editor).toMatchObject({ editedMessage: message, textComposer: { text: 'Lunch at two' } });
  expect(newestOf(channel).text).toBe('Lunch at one');

  mend();
  // The first call empties the editor before it waits, so the second finds nothing to send and
  // rejects, which is why the results are settled rather than awaited. The service thus sees two
  // updates in total: the one that failed and this one.
  await Promise.allSettled([editor.send(), editor.send()]);
  expect(service.callsOf('updateMessage')).toHaveLength(2);
  expect(editor.editedMessage).toBeUndefined();
  expect(newestOf(channel).text).toBe('Lunch at two');
  expect(newestOf(channel).attachments ?? []).toEqual([]);
  expect([...service.callsOf('saveDraft'), ...service.callsOf('sendTyping')]).toEqual([]);
});

test('an edit changes nothing of a message but what was touched, and leaves nothing to the next', async () => {
  const { client, channel } = await openComposer();
  const quoted_message = newestOf(channel);
  const written: Whole<Written> & Pick<Message, 'mentioned_users'> = {
    text: '@Ben @channel @here @admin',
    attachments: [makeAttachment.file()],
    mentioned_channel: true,
    mentioned_here: true,
    mentioned_roles: ['admin'],
    mentioned_users: [{ id: 'ben', name: 'Ben' }],
    quoted_message_id: quoted_message.id,
    show_in_channel: true,
  };
  // The quoted message goes in as a whole, because `load` takes the quote from `quoted_message`
  // and not from its id.
  const message = makeMessage({ ...written, cid: FAMILY_CID, parent_id: quoted_message.id, quoted_message });
  const editor = new MessageComposer({ client, composition: message, compositionContext: message });
  expect(composeEdit(editor, message)).toMatchObject(written);
  editor.clear();
  const next: Partial<Record<string, unknown>> = { ...composeMessage(editor) };
  // Lists the fields that still hold something. Undefined, null, an empty text and an empty list
  // all turn into an empty string and count as gone; a leftover `false` would be listed.
  expect(Object.keys(written).filter((field) => String(next[field] ?? ''))).toEqual([]);
});

test('an edit ends when its message is deleted meanwhile', async () => {
  const { editor, message, service } = await openEdit();
  // The deletion is only noticed while the subscriptions stand, since `followEditedMessage` is
  // begun there.
  onTestFinished(editor.registerSubscriptions());
  service.delete(message.id);
  await expect.poll(() => editor.editedMessage).toBeUndefined();
  expect(editor.textComposer.text).toBe('');
});

test('a file that is too large for an edit stays in sight when the edit is saved', async () => {
  const { composer, editor } = await openEdit();
  await editor.attachmentManager.uploadFile(makeLocalAttachment('pending', { size: 200_000_000 }));
  await editor.send();
  // The edit itself can go, as it has text. `saveEdit` hands the blocked file to the channel's
  // composer, because this message belongs to no thread.
  expect(composer.attachmentManager.blockedUploadsCount).toBe(1);
});

test('an edit leaves at once, and its failure never overwrites a later edit of that message', async () => {
  const { editor, message, service } = await openEdit();
  service.fail('updateMessage');
  type(editor, 'Lunch at two');
  const saving = editor.send();
  expect(editor).toMatchObject({ editedMessage: undefined, textComposer: { text: '' } });
  // Begins a new edit of the same message while the first save is still under way. With
  // `editedMessage` set again, the failure skips `takeBack`, which would otherwise replace the
  // newer text.
  editor.initState({ composition: message });
  expect(editor.textComposer.text).toBe('Lunch at one');
  type(editor, 'Lunch at two, sharp');
  await expect(saving).rejects.toThrow();
  expect(editor.textComposer.text).toBe('Lunch at two, sharp');
});

test('editing a message that failed sends it with the new text', async () => {
  const { composer, service, channel, client } = await openComposer();
  const mend = service.fail('sendMessage');
  type(composer, 'Helo');
  // `mend` serves as the rejection handler: it swallows the error and lets the service work again
  // before the edit is sent.
  await composer.send().catch(mend);
  const failed = newestOf(channel);
  const editor = new MessageComposer({ client, composition: failed, compositionContext: failed });
  type(editor, 'Hello');
  await editor.send();
  expect(newestOf(channel)).toMatchObject({ id: failed.id, text: 'Hello', status: 'received' });
});

test("a thread's composer replies in the thread and keeps its own draft", async () => {
  const { service, channel, client } = await openComposer();
  const parentMessage = newestOf(channel);
  service.saveDraft(FAMILY_CID, { text: 'From my other phone' }, parentMessage.id);
  const composer = client.threads.ensure({ channel, parentMessage }).messageComposer;
  await composer.getDraft();
  expect(composer.textComposer.text).toBe('From my other phone');
  expect(channel.messageComposer.compositionIsEmpty).toBe(true);
  composer.toggleShowReplyInChannel();
  // "From my other" has exactly 13 letters, so the first `send` takes that much and leaves "phone"
  // for the second. The rest keeps `show_in_channel`, which `sendNew` passes on to `empty`.
  client.config.setConfig('messageComposer', { text: { maxLengthOnSend: 13 } });
  onTestFinished(composer.registerSubscriptions());
  await composer.send();
  await composer.send();
  const place = { parent_id: parentMessage.id, show_in_channel: true };
  expect(service.callsOf('sendMessage').map(({ content }) => content)).toEqual([
    { ...place, text: 'From my other' },
    { ...place, text: 'phone' },
  ]);
});

describe('link previews', () => {
  async function openWithLink() {
    const setup = await openComposer();
    const { linkPreviewsManager } = setup.composer;
    const statuses = () =>
      [...linkPreviewsManager.state.getLatestValue().previews.values()].map((p) => p.status);
    // Replaced within the typing pause: the second text cancels the reading of this one, so the
    // half address is never requested. The mail address gets no preview, as only http and https
    // links are kept.
    type(setup.composer, 'See https://recipes.exa');
    type(setup.composer, 'See https://recipes.example/pie or write to rose@mail.com');
    await expect.poll(statuses).toEqual(['loaded']);
    const sentCards = async () => {
      await setup.composer.send();
      return setup.service.callsOf('sendMessage')[0]?.content.attachments ?? [];
    };
    return { ...setup, linkPreviewsManager, statuses, sentCards };
  }

  test('only the finished address is read, and its card travels with the message', async () => {
    const { service, sentCards } = await openWithLink();
    expect(service.callsOf('readLink')).toEqual([{ url: 'https://recipes.example/pie' }]);
    expect(await sentCards()).toMatchObject([
      { type: 'image', og_scrape_url: 'https://recipes.example/pie' },
    ]);
  });

  test('a dismissed one does not come back, nor does an unreadable link get one', async () => {
    const { composer, service, linkPreviewsManager, statuses, sentCards } = await openWithLink();
    linkPreviewsManager.dismissPreview('https://recipes.example/pie');
    service.fail('readLink');
    type(composer, 'See https://recipes.example/pie and shop.com');
    // In the order of the text. The first address keeps its known entry and is not requested
    // again; the second fails with an answer from the service, not for want of a connection, and
    // so does not stay loading.
    await expect.poll(statuses).toEqual(['dismissed', 'failed']);
    expect(await sentCards()).toEqual([]);
  });

  test('one that was typed without a connection is read when that is back', async () => {
    const { composer, service, statuses } = await openWithLink();
    service.cut();
    type(composer, 'See https://cakes.example');
    // The second call is the one for the new address, after the one in `openWithLink`. Restoring
    // the connection earlier would let the first attempt succeed, and nothing would have to be
    // asked for again.
    await expect.poll(() => service.callsOf('readLink')).toHaveLength(2);
    service.restore();
    await expect.poll(statuses).toEqual(['loaded']);
  });

  test('a link that was deleted just before sending leaves no card', async () => {
    const { composer, sentCards } = await openWithLink();
    // The typing pause has not passed when the message goes, so the loaded preview is still in the
    // state. It is left out because its address is no longer in the text.
    type(composer, 'Never mind');
    expect(await sentCards()).toEqual([]);
  });
});

test('a link that is sent at once gets its card, and goes without one when the page is slow', async () => {
  const { channel, client, composer, service } = await openComposer();
  type(composer, 'See https://one.example/a');
  // No preview exists yet. `lateCardFor` treats an address without an entry as loading and
  // requests it itself.
  await composer.send();
  expect(newestOf(channel).attachments).toMatchObject([{ og_scrape_url: 'https://one.example/a' }]);

  client.timers.timing.linkCardLimit = 10;
  // The answer is never released, so the 10 ms limit wins the race in `lateCardFor` and the
  // message goes without a card.
  service.hold('readLink');
  type(composer, 'https://two.example/a');
  await composer.send();
  expect(newestOf(channel)).toMatchObject({ status: 'received', text: 'https://two.example/a' });
});

test('a link that is being read when its message is sent is not read anew', async () => {
  const { channel, composer, service } = await openComposer();
  const release = service.hold('readLink');
  type(composer, 'See https://one.example/a');
  // The reading has to have begun before the message is sent; only then is there a request under
  // way that `fetch` can share.
  await expect.poll(() => service.callsOf('readLink')).toHaveLength(1);
  const sending = composer.send();
  release();
  await sending;
  expect(newestOf(channel).attachments).toMatchObject([{ og_scrape_url: 'https://one.example/a' }]);
  expect(service.callsOf('readLink')).toHaveLength(1);
});

test('a text that is too long for one message goes in parts, and none of it is lost', async () => {
  const { client, composer, service } = await openComposer();
  client.config.setConfig('messageComposer', { text: { maxLengthOnSend: 13 } });
  onTestFinished(composer.registerSubscriptions());
  type(composer, 'Flour sugar and two eggs 🥚🥚🥚🥚🥚🥚🥚');
  const parts: (string | undefined)[] = [];
  while (composer.hasSendableData) {
    await composer.send();
    parts.push(service.callsOf('sendMessage').at(-1)?.content.text);
  }
  // With a limit of 13, "Flour sugar and" would need 15, so the cut falls at the space before it.
  // An egg has a length of 2: six make 12, and a seventh would be split in half at 13. Three of
  // the four sends leave a rest, hence three notifications.
  expect(parts).toEqual(['Flour sugar', 'and two eggs', '🥚🥚🥚🥚🥚🥚', '🥚']);
  expect(client.notifications.notifications).toHaveLength(3);
});

test('an edit waits also when it only takes the card of a link away', async () => {
  const { channel, client, service } = await openComposer();
  const og_scrape_url = 'https://recipes.example/pie';
  const { id } = service.say(FAMILY_CID, 'anna', {
    text: `See ${og_scrape_url}`,
    attachments: [{ type: 'image', og_scrape_url, title: 'Pie' }],
  });
  await expect.poll(() => newestOf(channel).id).toBe(id);
  const composition = newestOf(channel);
  const editor = new MessageComposer({ client, composition, compositionContext: composition });
  editor.linkPreviewsManager.dismissPreview(og_scrape_url);
  // The text is unchanged, but without the card the composition differs from what was loaded, so
  // the edit waits. Otherwise `resumeEdit` would begin afresh and bring the card back.
  editor.setEditAside();
  editor.resumeEdit({ composition });
  expect(composeEdit(editor, composition).attachments).toEqual([]);
});

test('an edit that is too long is not saved, and stays as it is', async () => {
  const { client, editor, service } = await openEdit();
  client.config.setConfig('messageComposer', { text: { maxLengthOnSend: 12 } });
  onTestFinished(editor.registerSubscriptions());
  type(editor, 'Lunch at one, or two');
  // The text has 20 letters and the limit is 12. An edit is not split like a new message, and the
  // check comes before the composer is emptied.
  await expect(editor.send()).rejects.toThrow('by 8 characters');
  expect(editor.textComposer.text).toBe('Lunch at one, or two');
  expect(service.callsOf('updateMessage')).toEqual([]);
});

test('of many edits the ones that were left longest ago are given up first', async () => {
  const { client, composer } = await openComposer();
  const { messageComposerCache: cache } = client;
  for (let count = 0; count < 32; count++) cache.add(`edit ${count}`, composer);
  // Looking an edit up counts as use. "edit 0" moves behind the others, so the 33rd entry pushes
  // out "edit 1" instead.
  cache.get('edit 0');
  cache.add('one more', composer);
  expect([cache.get('edit 0'), cache.get('edit 1')]).toEqual([composer, undefined]);
});
