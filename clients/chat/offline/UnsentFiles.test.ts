import { RequestError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import { MessageComposer } from '../composer/MessageComposer';
import type { MessageAttachment, PickedFile } from '../records';
import { makeLocalAttachment } from '../testing';
import { withLastingFamily } from '../testing/lastingFamily';
import {
  chatOf,
  compose,
  createGroup,
  eventually,
  open,
  type Phone,
  queued,
  say,
} from '../testing/realFamily';

const { device, openWindow, pair } = withLastingFamily();

describe('what was chosen for a message that is not sent', () => {
  const namesIn = (attachments: MessageAttachment[] = []) => attachments.map(({ title }) => title);
  const boxOf = ({ messageComposer }: ChatChannel) => namesIn(messageComposer.attachmentManager.attachments);
  const statesIn = ({ messageComposer }: ChatChannel) =>
    messageComposer.attachmentManager.attachments.map(({ localMetadata }) => localMetadata.uploadState);

  /** Gives its local id. */
  function choose({ attachmentManager }: MessageComposer, name: string, file?: Partial<PickedFile>) {
    const chosen = makeLocalAttachment('pending', { name, ...file });
    void attachmentManager.uploadFile(chosen);
    return chosen.localMetadata.id;
  }

  /** As its screen does. */
  async function show(phone: Phone, chat: ChatChannel) {
    const channel = await open(phone, chat);
    channel.messageComposer.registerSubscriptions();
    await new Promise((resolve) => setTimeout(resolve, 50));
    return channel;
  }

  test('comes back in its order beside the caption, goes up by itself, and is then in the draft alone', async () => {
    const { anna, annas } = await pair();
    const names = ['First', 'Second', 'Third'];
    anna.line.goDown();
    for (const name of names) choose(annas.messageComposer, name);
    annas.messageComposer.textComposer.load({ text: 'The la' });
    await eventually(() => device.unsentFiles.entries.size).toBe(3);
    await anna.end();

    const again = await openWindow(anna.person);
    const upload = vi.spyOn(again.line, 'upload');
    const shown = await show(again, annas);
    expect([shown.messageComposer.textComposer.text, boxOf(shown)]).toEqual(['The la', names]);
    await eventually(() => statesIn(shown)).toEqual(['finished', 'finished', 'finished']);
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
    expect(upload).toHaveBeenCalledTimes(3);
    await again.end();

    const last = await show(await openWindow(anna.person), annas);
    await eventually(() => boxOf(last).sort()).toEqual(names);
  });

  test('comes back to the chat or thread for which it was chosen', async () => {
    const { anna, annas } = await pair();
    const parentMessage = await say(annas, 'Who comes?');
    const threadIn = (channel: ChatChannel) =>
      channel.getClient().threads.ensure({ channel, parentMessage }).messageComposer;
    anna.line.goDown();
    choose(threadIn(annas), 'Answer');
    choose(annas.messageComposer, 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(2);
    await anna.end();

    const shown = await show(await openWindow(anna.person), annas);
    expect(boxOf(shown)).toEqual(['Photo']);
    threadIn(shown).registerSubscriptions();
    await eventually(() => namesIn(threadIn(shown).attachmentManager.attachments)).toEqual(['Answer']);
  });

  test('does not take the place of the caption that was written in its thread', async () => {
    const { anna, annas } = await pair();
    const parentMessage = await say(annas, 'Who comes?');
    const threadIn = (channel: ChatChannel) =>
      channel.getClient().threads.ensure({ channel, parentMessage }).messageComposer;
    const draft = () => threadIn(annas).draftId;
    threadIn(annas).registerSubscriptions();
    threadIn(annas).textComposer.load({ text: 'We do' });
    await eventually(draft).toBeDefined();
    anna.line.goDown();
    choose(threadIn(annas), 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    await anna.end();

    const again = await openWindow(anna.person);
    const shown = await open(again, annas);
    const composer = threadIn(shown);
    const answered = again.line.holdAnswer('getThread');
    composer.registerSubscriptions();
    void composer.getDraft();
    const letThrough = await answered;
    await new Promise((resolve) => setTimeout(resolve, 100));
    letThrough();
    await eventually(() => namesIn(composer.attachmentManager.attachments)).toEqual(['Photo']);
    expect(composer.textComposer.text).toBe('We do');
  });

  test('comes back to a chat that was opened while the line was down', async () => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    choose(annas.messageComposer, 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    await anna.end();

    const again = await openWindow(anna.person);
    again.line.goDown();
    const shown = chatOf(again, annas);
    shown.messageComposer.registerSubscriptions();
    await new Promise((resolve) => setTimeout(resolve, 50));
    again.line.isDown = false;
    await eventually(() => boxOf(shown)).toEqual(['Photo']);
  });

  test('is forgotten once its chat is gone', async () => {
    const { anna, ben } = await pair();
    const lost = await open(anna, await createGroup(ben, [anna], 'Lost'));
    anna.line.goDown();
    choose(lost.messageComposer, 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    await anna.end();
    await chatOf(ben, lost).removeMembers({ members: [anna.id] });

    const { client } = await openWindow(anna.person);
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
    expect(client.unsentFiles.isEmpty).toBe(true);
  });

  test('stands in the text box in the moment in which that shows', async () => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    choose(annas.messageComposer, 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    await anna.end();

    const shown = await open(await openWindow(anna.person), annas);
    // Nobody finds the chat in the list any sooner.
    await new Promise((resolve) => setTimeout(resolve, 50));
    shown.messageComposer.registerSubscriptions();
    expect(boxOf(shown)).toEqual(['Photo']);
  });

  test.each<[string, (composer: MessageComposer) => unknown]>([
    [
      'taken out before it is written',
      (composer) => composer.attachmentManager.removeAttachments([choose(composer, 'Gone')]),
    ],
    [
      'taken out while it is written',
      (composer) => {
        const id = choose(composer, 'Gone');
        device.unsentFiles.onWrite = () => composer.attachmentManager.removeAttachments([id]);
      },
    ],
    ['too large', (composer) => choose(composer, 'Gone', { size: 200_000_000 })],
    [
      'put into a message that is edited',
      ({ channel, client }) => {
        const composition = compose(channel, 'Said before');
        choose(new MessageComposer({ client, composition, compositionContext: composition }), 'Gone');
      },
    ],
  ])('does not come back with the rest once it is %s', async (_, act) => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    act(annas.messageComposer);
    choose(annas.messageComposer, 'Stays');
    await new Promise((resolve) => setTimeout(resolve, 50));
    await anna.end();
    expect(boxOf(await show(await openWindow(anna.person), annas))).toEqual(['Stays']);
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
  });

  test('does not come back at every start where the service takes only smaller files by now', async () => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    choose(annas.messageComposer, 'Film');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    await anna.end();

    const again = await openWindow(anna.person);
    again.client.settings.partialNext({ max_upload_bytes: 1 });
    expect(statesIn(await show(again, annas))).toEqual(['blocked']);
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
  });

  test('is tried once more after the service has refused it, and not at every start', async () => {
    const { anna, annas } = await pair();
    const refuse = ({ line }: Phone) =>
      vi.spyOn(line, 'upload').mockRejectedValue(new RequestError('No.', 415));
    refuse(anna);
    choose(annas.messageComposer, 'Odd');
    await eventually(() => statesIn(annas)).toEqual(['failed']);
    await anna.end();

    const again = await openWindow(anna.person);
    refuse(again);
    const shown = await show(again, annas);
    await eventually(() => statesIn(shown)).toEqual(['failed']);
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
  });

  test.each([3, 4, 5, 7])(
    'is there once when the app ends while it goes up, and the storages have done %i writes',
    async (last) => {
      const { anna, annas } = await pair();
      const names = ['First', 'Second', 'Third'];
      let writes = 0;
      const countWrite = () => {
        writes += 1;
        if (writes < last) return;
        anna.storage.halt();
        anna.unsentFileStorage.halt();
      };
      device.outgoing.onWrite = countWrite;
      device.unsentFiles.onWrite = countWrite;
      for (const name of names) choose(annas.messageComposer, name);
      await eventually(() => statesIn(annas)).toEqual(['finished', 'finished', 'finished']);
      await anna.end();

      const shown = await show(await openWindow(anna.person), annas);
      await eventually(() => device.unsentFiles.entries.size).toBe(0);
      expect(boxOf(shown).sort()).toEqual(names);
    },
  );

  test.each([
    ['in the text box', 'only that has it', 1, true],
    ['in its message', 'both have it', 2, true],
    ['in its message', 'both have it on a phone', 2, false],
  ])('is only %s when the app ends as it is sent and %s', async (_where, _when, lastWrite, tellsOfEnd) => {
    device.unsentFiles.tellsOfEnd = tellsOfEnd;
    const { anna, annas, bens } = await pair();
    anna.line.goDown();
    let writes = 0;
    const countWrite = () => {
      writes += 1;
      if (writes < lastWrite) return;
      anna.storage.halt();
      anna.unsentFileStorage.halt();
    };
    device.outgoing.onWrite = countWrite;
    device.unsentFiles.onWrite = countWrite;
    choose(annas.messageComposer, 'Photo');
    await eventually(() => annas.messageComposer.hasSendableData).toBe(true);
    queued(annas.messageComposer.send());
    await eventually(() => writes).toBe(lastWrite);
    await anna.end();

    const shown = await show(await openWindow(anna.person), annas);
    await eventually(() => device.outgoing.entries.size + device.unsentFiles.entries.size).toBe(0);
    const sent = bens.messagePaginator.items?.map(({ attachments }) => namesIn(attachments));
    expect([boxOf(shown), sent]).toEqual(lastWrite === 1 ? [['Photo'], []] : [[], [['Photo']]]);
  });

  test('stays with the window in which it waits, and goes with its caption to one other when that has ended', async () => {
    const { anna, annas } = await pair();
    anna.line.goDown();
    choose(annas.messageComposer, 'Photo');
    annas.messageComposer.textComposer.load({ text: 'The lake' });
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    const second = await openWindow(anna.person);
    const shown = await show(second, annas);
    expect(boxOf(shown)).toEqual([]);

    second.line.goDown();
    await anna.end();
    shown.messageComposer.registerSubscriptions();
    await eventually(() => boxOf(shown)).toEqual(['Photo']);
    expect(shown.messageComposer.textComposer.text).toBe('The lake');
    expect(boxOf(await show(await openWindow(anna.person), annas))).toEqual([]);
  });

  test('gives its room on a full disk to the message with which it is sent', async () => {
    const { anna, annas, bens } = await pair();
    Object.defineProperty(device.outgoing, 'canKeepFiles', {
      get: () => device.unsentFiles.entries.size === 0,
    });
    anna.line.goDown();
    choose(annas.messageComposer, 'Photo');
    await eventually(() => device.unsentFiles.entries.size).toBe(1);
    queued(annas.messageComposer.send());
    await eventually(() => device.unsentFiles.entries.size).toBe(0);
    await anna.end();
    await openWindow(anna.person);
    await eventually(() => bens.messagePaginator.items).toMatchObject([
      { attachments: [{ title: 'Photo' }] },
    ]);
  });
});
