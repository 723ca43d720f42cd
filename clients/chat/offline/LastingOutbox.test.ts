import { msToNs, nowNs } from '../../protocol';
import { RequestError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { LocalAttachment, Message } from '../records';
import { makeLocalAttachment } from '../testing';
import { withLastingFamily } from '../testing/lastingFamily';
import {
  chatOf,
  compose,
  createGroup,
  eventually,
  listOf,
  open,
  type Phone,
  queued,
  say,
  statesOf,
  textsOf,
} from '../testing/realFamily';

const { device, family, openWindow, pair } = withLastingFamily();
const never = () => new Promise<never>(() => {});

test('what waits when the app ends shows at the next start, and arrives once and in order', async () => {
  const { anna, annas, bens } = await pair();
  anna.line.holdFrames();
  const answered = anna.line.holdAnswer('sendMessage');
  queued(say(annas, 'Arrived, with its answer lost'));
  await answered;
  anna.line.goDown();
  const second = compose(annas, 'Secnod');
  queued(annas.messageOperations.send({ localMessage: second }));
  queued(annas.messageOperations.update({ localMessage: { ...second, text: 'Second' } }));
  queued(say(annas, 'Third'));
  await anna.end();

  const again = await openWindow(anna.person);
  const shown = chatOf(again, annas);
  queued(say(shown, 'New'));
  expect(statesOf(shown)?.at(-1)).toBe('New: sending');
  await eventually(() => textsOf(bens)).toEqual(['Arrived, with its answer lost', 'Second', 'Third', 'New']);
  await shown.watch();
  await eventually(() => statesOf(shown)).toEqual(
    bens.messagePaginator.items?.map(({ text }) => `${text}: received`),
  );
  expect(bens.messagePaginator.items?.filter((each) => each.message_text_updated_at)).toEqual([]);
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

/** The app ends while the answer to a message is lost, and its correction waits. */
async function endWithCorrection() {
  const { anna, annas, bens } = await pair();
  anna.line.holdFrames();
  const answered = anna.line.holdAnswer('sendMessage');
  const localMessage = compose(annas, 'At six');
  queued(annas.messageOperations.send({ localMessage }));
  await answered;
  queued(annas.messageOperations.update({ localMessage: { ...localMessage, text: 'At seven' } }));
  await anna.end();
  return { anna, annas, bens, localMessage };
}

test('words that were changed while the answer to the first was lost arrive after a restart, too', async () => {
  const { anna, bens } = await endWithCorrection();

  await openWindow(anna.person);
  await eventually(() => textsOf(bens)).toEqual(['At seven']);
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

test('what is corrected anew while an older correction goes out after a restart stays as it was said last', async () => {
  const { anna, annas, bens, localMessage } = await endWithCorrection();

  const again = await openWindow(anna.person);
  const { messageOperations } = chatOf(again, annas);
  await messageOperations.update({ localMessage: { ...localMessage, text: 'At eight' } });
  await eventually(() => device.outgoing.entries.size).toBe(0);
  await eventually(() => textsOf(bens)).toEqual(['At eight']);
});

/** The app ends right after the write of that number, or else in the end. */
async function endAfterWrite(
  last: number,
  act: (scene: Awaited<ReturnType<typeof pair>>) => Promise<unknown>,
) {
  const scene = await pair();
  const { anna } = scene;
  let writes = 0;
  let ending: Promise<void> | undefined;
  device.outgoing.onWrite = () => {
    writes += 1;
    if (writes !== last) return;
    anna.storage.end();
    anna.line.goDown();
    ending = anna.end();
  };
  await act(scene);
  await eventually(() => ending !== undefined || device.outgoing.entries.size === 0).toBe(true);
  device.outgoing.onWrite = () => {};
  await (ending ?? anna.end());
  return scene;
}

test.each([2, 3, 4, 5])(
  'the last correction is the one that stays, though the app ends after write %i of its storage',
  async (last) => {
    const { anna, bens } = await endAfterWrite(last, async ({ anna, annas }) => {
      anna.line.holdFrames();
      const answered = anna.line.holdAnswer('sendMessage');
      const localMessage = compose(annas, 'At six');
      queued(annas.messageOperations.send({ localMessage }));
      const letThrough = await answered;
      queued(annas.messageOperations.update({ localMessage: { ...localMessage, text: 'At seven' } }));
      letThrough();
    });
    await openWindow(anna.person);
    await eventually(() => device.outgoing.entries.size).toBe(0);
    await eventually(() => textsOf(bens)).toEqual(['At seven']);
  },
);

test.each([2, 3, 4])(
  'a message that is deleted while it waits stays deleted, though the app ends after write %i of its storage',
  async (last) => {
    const { anna, bens } = await endAfterWrite(last, async ({ anna, annas }) => {
      anna.line.holdFrames();
      const answered = anna.line.holdAnswer('sendMessage');
      const localMessage = compose(annas, 'A surprise');
      queued(annas.messageOperations.send({ localMessage }));
      const letThrough = await answered;
      queued(annas.messageOperations.delete({ localMessage }));
      letThrough();
    });
    await openWindow(anna.person);
    await eventually(() => device.outgoing.entries.size).toBe(0);
    await eventually(() => bens.messagePaginator.items?.map(({ type }) => type)).toEqual(['deleted']);
  },
);

test.each(['At seven', undefined])(
  'what becomes of a message that waits holds, though the storage hears of it only at the very end: %s',
  async (text) => {
    const { anna, annas, bens } = await pair();
    anna.line.goDown();
    const localMessage = compose(annas, 'At six');
    queued(annas.messageOperations.send({ localMessage }));
    await eventually(() => device.outgoing.entries.size).toBe(1);
    anna.storage.halt();
    if (text) queued(annas.messageOperations.update({ localMessage: { ...localMessage, text } }));
    else queued(annas.messageOperations.delete({ localMessage }));
    queued(say(annas, 'See you'));
    await anna.end();

    await openWindow(anna.person);
    await eventually(() => textsOf(bens)).toEqual([...(text ? [text] : []), 'See you']);
    await eventually(() => device.outgoing.entries.size).toBe(0);
  },
);

test('a message that is deleted while it waits is not sent after a restart, though the disk is full by then', async () => {
  const { anna, annas, bens } = await pair();
  anna.line.goDown();
  const localMessage = compose(annas, 'Not for you');
  queued(annas.messageOperations.send({ localMessage }));
  queued(say(annas, 'See you'));
  await eventually(() => device.outgoing.entries.size).toBe(2);
  anna.storage.put = () => Promise.reject(new Error('The disk is full.'));
  queued(annas.messageOperations.delete({ localMessage }));
  await anna.end();

  await openWindow(anna.person);
  await eventually(() => device.outgoing.entries.size).toBe(0);
  await eventually(() => textsOf(bens)).toEqual(['See you']);
});

/** A photo with its words, which waits for the network. */
async function waitingPhoto() {
  const { anna, annas, bens } = await pair();
  anna.line.goDown();
  const attachments: LocalAttachment[] = [makeLocalAttachment('pending', { type: 'image/png' })];
  const prepare = anna.client.uploadManager.finishUploads.bind(anna.client.uploadManager);
  const localMessage = compose(annas, 'Look at thsi', { attachments });
  queued(annas.messageOperations.send({ localMessage, prepare }));
  const correct = (text: string, changed?: Partial<Message>) =>
    annas.messageOperations.update({ localMessage: { ...localMessage, text, ...changed }, prepare });
  return { anna, annas, bens, correct };
}

test('the words under a photo can be corrected while both wait', async () => {
  const { anna, annas, bens, correct } = await waitingPhoto();
  const upload = vi.spyOn(anna.line, 'upload');
  const edits = [correct('Look at tihs'), correct('Look at this')];
  await eventually(() => statesOf(annas)).toEqual(['Look at this: sending']);
  anna.line.isDown = false;
  await Promise.all(edits);
  const arrived = () => bens.messagePaginator.items;
  await eventually(arrived).toMatchObject([{ text: 'Look at this', attachments: [{ type: 'image' }] }]);
  expect(upload).toHaveBeenCalledTimes(1);
  expect(anna.line.requests).not.toContain('updateMessage');
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

test('a photo that waits goes with its last words after a restart, and without the picture that was taken out', async () => {
  const { anna, bens, correct } = await waitingPhoto();
  queued(correct('Look at this'));
  queued(correct('No photo after all', { attachments: [] }));
  await anna.end();

  await openWindow(anna.person);
  await eventually(() => bens.messagePaginator.items).toMatchObject([
    { text: 'No photo after all', attachments: [] },
  ]);
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

test('words that are corrected in the very last moment go with their photo', async () => {
  const { anna, bens, correct } = await waitingPhoto();
  await eventually(() => device.outgoing.entries.size).toBe(1);
  anna.storage.halt();
  queued(correct('Look at this'));
  await anna.end();

  await openWindow(anna.person);
  await eventually(() => bens.messagePaginator.items).toMatchObject([
    { text: 'Look at this', attachments: [{ type: 'image' }] },
  ]);
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

test('a video for which the server has no room is refused once, by its still, and the texts behind it go on', async () => {
  const { anna, annas, bens } = await pair();
  const { disk } = family().server.server!.context;
  const room = vi.spyOn(disk, 'hasRoomFor').mockReturnValue(false);
  onTestFinished(() => room.mockRestore());
  const upload = vi.spyOn(anna.line, 'upload');
  const still = 'data:image/png;base64,AAAA';
  const attachments = [makeLocalAttachment('pending', { type: 'video/mp4', thumb_url: still })];
  const prepare = anna.client.uploadManager.finishUploads.bind(anna.client.uploadManager);
  queued(
    annas.messageOperations.send({ localMessage: compose(annas, 'Our trip', { attachments }), prepare }),
  );
  await say(annas, 'See you');
  expect(statesOf(annas)).toEqual(['Our trip: failed', 'See you: received']);
  expect(upload).toHaveBeenCalledTimes(1);
  await eventually(() => textsOf(bens)).toEqual(['See you']);
});

test('a correction whose file is slow to upload does not replace a later one', async () => {
  const { anna, annas, bens } = await pair();
  const localMessage = await say(annas, 'At six');
  let finishUpload = () => {};
  const uploaded = new Promise<void>((resolve) => {
    finishUpload = resolve;
  });
  const edit = (text: string, prepare?: (message: Message) => Promise<Message>) =>
    annas.messageOperations.update({ localMessage: { ...localMessage, text }, prepare });
  const edits = [edit('At seven', (message) => uploaded.then(() => message)), edit('At eight')];
  expect(textsOf(annas)).toEqual(['At eight']);
  finishUpload();
  await Promise.all(edits);
  await say(annas, 'See you');
  await eventually(() => textsOf(bens)).toEqual(['At eight', 'See you']);
  expect(anna.line.requests.filter((name) => name === 'updateMessage')).toHaveLength(2);
});

test('a correction that waited does not replace a later one of another phone', async () => {
  const { anna, annas, bens } = await pair();
  const localMessage = await say(annas, 'At six');
  anna.line.goDown();
  const editedAt = nowNs() - msToNs(5 * 60_000);
  queued(annas.messageOperations.update({ localMessage: { ...localMessage, text: 'At seven' }, editedAt }));
  await anna.end();
  const { server } = family();
  const content = { text: 'At eight' };
  await server.call(await server.secondPhone(anna.person), 'updateMessage', {
    message_id: localMessage.id,
    content,
  });

  const again = await openWindow(anna.person);
  await eventually(() => device.outgoing.entries.size).toBe(0);
  await say(await open(again, annas), 'See you');
  await eventually(() => textsOf(bens)).toEqual(['At eight', 'See you']);
});

test('words that were corrected and then taken back without a connection reach nobody', async () => {
  const { anna, annas, bens } = await pair();
  const localMessage = await say(annas, 'Hello');
  anna.line.goDown();
  queued(annas.messageOperations.update({ localMessage: { ...localMessage, text: 'Not for you' } }));
  const deleted = annas.messageOperations.delete({ localMessage });
  anna.line.isDown = false;
  await deleted;
  await eventually(() => bens.messagePaginator.items?.map(({ type }) => type)).toEqual(['deleted']);
  expect(anna.line.requests).not.toContain('updateMessage');
});

test('a window sends what another one left behind, and nothing that is still in hand there', async () => {
  const { anna, annas, bens } = await pair();
  anna.line.goDown();
  queued(say(annas, 'From the first window'));
  const second = await openWindow(anna.person);
  await say(await open(second, annas), 'From the second');
  await eventually(() => textsOf(bens)).toEqual(['From the second']);

  await anna.end();
  second.line.cutSocket();
  await eventually(() => textsOf(bens)).toEqual(['From the second', 'From the first window']);
});

test('a window whose connection stands sends the photo in the middle of whose upload another one ended', async () => {
  const { anna, annas, bens } = await pair();
  vi.spyOn(anna.line, 'upload').mockImplementation(never);
  const prepare = anna.client.uploadManager.finishUploads.bind(anna.client.uploadManager);
  const localMessage = compose(annas, 'The lake', { attachments: [makeLocalAttachment()] });
  queued(annas.messageOperations.send({ localMessage, prepare }));
  const second = await openWindow(anna.person);
  const claim = vi.spyOn(second.storage, 'claim');
  second.client.wsConnection.connection?.ping();
  await new Promise((resolve) => second.client.on('health.check', resolve));
  expect(claim).not.toHaveBeenCalled();

  await anna.end();
  second.client.wsConnection.connection?.ping();
  await eventually(() => textsOf(bens)).toEqual(['The lake']);
});

test('a refused message is there as failed after a restart, unless its chat is gone', async () => {
  const { anna, ben, annas, bens } = await pair();
  const lost = await createGroup(ben, [anna], 'Lost');
  anna.line.meddle = (send, name) =>
    name === 'sendMessage' ? Promise.reject(new RequestError('No.', 403)) : send();
  queued(say(annas, 'Refused'));
  queued(say(await open(anna, lost), 'Refused there'));
  await eventually(() =>
    [...device.outgoing.entries.values()].filter(({ text }) => text.includes('hasFailed')),
  ).toHaveLength(2);
  await anna.end();
  await lost.removeMembers({ members: [anna.id] });
  await say(bens, 'Hello');

  const again = await openWindow(anna.person);
  const shown = chatOf(again, annas);
  await eventually(() => statesOf(shown)).toEqual(['Hello: received', 'Refused: failed']);
  await eventually(() => device.outgoing.entries.size).toBe(1);
  await shown.messageOperations.retry({ localMessage: shown.messagePaginator.items![1]! });
  await eventually(() => textsOf(bens)).toEqual(['Hello', 'Refused']);
  await eventually(() => device.outgoing.entries.size).toBe(0);
});

test('a chat keeps its place in the list when a message that failed earlier stands last in it', async () => {
  const { anna, ben, annas, bens } = await pair();
  anna.line.meddle = (send, name) =>
    name === 'sendMessage' ? Promise.reject(new RequestError('No.', 403)) : send();
  await say(annas, 'Refused').catch(() => {});
  await anna.end();
  const other = await createGroup(ben, [anna], 'Other');
  await say(other, 'Later');
  await say(bens, 'Newest');

  const again = await openWindow(anna.person);
  const list = listOf(again);
  await list.reload();
  await eventually(() => statesOf(chatOf(again, annas))).toEqual(['Newest: received', 'Refused: failed']);
  await list.reload();
  expect(list.state.getLatestValue().items?.map(({ id }) => id)).toEqual([annas.id, other.id]);
});

test('a message that had arrived and is gone again is not shown as failed', async () => {
  const { anna, annas, bens } = await pair();
  anna.line.goDown();
  const localMessage = compose(annas, 'Gone');
  queued(annas.messageOperations.send({ localMessage }));
  await anna.end();
  const { id } = localMessage;
  await family().server.call(anna.person, 'sendMessage', { cid: annas.cid!, id, content: { text: 'Gone' } });
  await family().server.call(anna.person, 'deleteMessage', { message_id: id, mode: 'hard' });
  await eventually(() => textsOf(bens)).toEqual([]);

  const again = await openWindow(anna.person);
  await eventually(() => device.outgoing.entries.size).toBe(0);
  expect(textsOf(chatOf(again, annas)) ?? []).toEqual([]);
});

test('a long upload holds up no other chat, and its words outlast a file that cannot be kept', async () => {
  const { anna, ben, annas, bens } = await pair();
  const others = await createGroup(ben, [anna], 'Others');
  const elsewhere = await open(anna, others);
  device.outgoing.canKeepFiles = false;
  vi.spyOn(anna.line, 'upload').mockImplementation(never);
  anna.line.goDown();
  const attachments: LocalAttachment[] = [makeLocalAttachment('pending', { type: 'video/mp4' })];
  const prepare = anna.client.uploadManager.finishUploads.bind(anna.client.uploadManager);
  const localMessage = compose(annas, 'Our trip', { attachments });
  queued(annas.messageOperations.send({ localMessage, prepare }));
  queued(say(elsewhere, 'Are you home?'));
  anna.line.isDown = false;
  await eventually(() => textsOf(others)).toEqual(['Are you home?']);
  expect(textsOf(bens)).toEqual([]);
  await anna.end();

  await openWindow(anna.person);
  await eventually(() => bens.messagePaginator.items).toMatchObject([{ text: 'Our trip', attachments: [] }]);
});

describe('what is half-written without a connection', () => {
  const type = ({ messageComposer }: ChatChannel, text: string) =>
    messageComposer.textComposer.handleChange({ text, selection: { start: text.length, end: text.length } });
  const boxOf = ({ messageComposer }: ChatChannel) => messageComposer.textComposer.text;
  const draftOf = async ({ person }: Phone, { id }: ChatChannel) =>
    (await family().server.call(person, 'watchChannel', { id, message_limit: 1 })).draft?.message;

  test('is back after a restart up to its last letter, with its quote and mentions, and reaches the service', async () => {
    const { anna, annas, bens } = await pair();
    const quoted = await say(bens, 'Who comes?');
    await eventually(() => textsOf(annas)).toEqual(['Who comes?']);
    anna.line.goDown();
    const { messageComposer } = annas;
    messageComposer.setQuotedMessage(annas.messagePaginator.latestMessage);
    type(annas, '@');
    await messageComposer.textComposer.handleSelect({
      id: bens.getClient().userId!,
      mentionType: 'user',
      name: 'Ben',
    });
    for (const end of ['a', 'an', 'and', 'and I']) type(annas, `@Ben ${end}`);
    await anna.end();

    const again = await openWindow(anna.person);
    const shown = chatOf(again, annas);
    await eventually(() => boxOf(shown)).toBe('@Ben and I');
    expect(shown.messageComposer.quotedMessage).toMatchObject({ id: quoted.id, text: 'Who comes?' });
    await eventually(() => draftOf(again, annas)).toMatchObject({
      text: '@Ben and I',
      quoted_message_id: quoted.id,
      mentioned_user_ids: [bens.getClient().userId],
    });
    await eventually(() => device.outgoing.entries.size).toBe(0);
  });

  test('does not come back once it was sent, though the service had its beginning', async () => {
    const { anna, annas, bens } = await pair();
    type(annas, 'On my');
    await eventually(() => draftOf(anna, annas)).toMatchObject({ text: 'On my' });
    anna.line.goDown();
    type(annas, 'On my way');
    queued(annas.messageComposer.send());
    await anna.end();

    const again = await openWindow(anna.person);
    await eventually(() => textsOf(bens)).toEqual(['On my way']);
    await eventually(() => device.outgoing.entries.size).toBe(0);
    expect(await draftOf(again, annas)).toBeUndefined();
    expect(boxOf(await open(again, annas))).toBe('');
  });

  test.each(['after a restart', 'when the connection is back'])(
    'gives way to what another phone has saved since, %s',
    async (when) => {
      const { anna, annas } = await pair();
      anna.client.timers.timing.draftShelter = 0;
      anna.line.goDown();
      type(annas, 'Shall we take the car?');
      if (when === 'after a restart') await anna.end();
      // Of two in the same millisecond, the one here wins.
      await new Promise((resolve) => setTimeout(resolve, 5));
      const message = { text: 'Let us walk' };
      await family().server.call(anna.person, 'saveDraft', { cid: annas.cid!, message });

      anna.line.isDown = false;
      const now = when === 'after a restart' ? await openWindow(anna.person) : anna;
      const shown = chatOf(now, annas);
      shown.messageComposer.registerSubscriptions();
      await shown.watch();
      await eventually(() => boxOf(shown)).toBe('Let us walk');
      await eventually(() => device.outgoing.entries.size).toBe(0);
      expect(await draftOf(now, annas)).toEqual(message);
    },
  );

  test('takes the place of what another phone had saved before, unheard', async () => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    const message = { text: 'Let us walk' };
    await family().server.call(anna.person, 'saveDraft', { cid: annas.cid!, message });
    type(annas, 'Shall we take the car?');
    await anna.end();

    const again = await openWindow(anna.person);
    await eventually(() => draftOf(again, annas)).toEqual({ text: 'Shall we take the car?' });
    expect(boxOf(chatOf(again, annas))).toBe('Shall we take the car?');
  });

  test('does not come back after it was saved and sent elsewhere, though the app ended as it was saved', async () => {
    const { anna, annas } = await pair();
    type(annas, 'By car');
    await eventually(() => device.outgoing.entries.size).toBe(1);
    anna.storage.halt();
    await eventually(() => draftOf(anna, annas)).toEqual({ text: 'By car' });
    await anna.end();
    await family().server.call(anna.person, 'saveDraft', { cid: annas.cid! });

    const again = await openWindow(anna.person);
    await eventually(() => device.outgoing.entries.size).toBe(0);
    expect(boxOf(await open(again, annas))).toBe('');
    expect(await draftOf(again, annas)).toBeUndefined();
  });
});
