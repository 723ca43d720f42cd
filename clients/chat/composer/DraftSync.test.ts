import { noNetworkError } from '../../shared';
import { FAMILY_CID, type FakeService, ME, makeLocalAttachment } from '../testing';
import type { MessageComposer } from './MessageComposer';
import { chooseFirst, openComposer, type } from './testing/writing';

const storedText = (service: FakeService) => service.chat(FAMILY_CID).drafts.get('')?.message?.text;

test('a draft is saved once the typing pauses, reaches another phone whole, and goes when sent there', async () => {
  const { composer, service, channel } = await openComposer();
  const quoted = channel.messagePaginator.latestMessage!;
  composer.setQuotedMessage(quoted);
  await composer.attachmentManager.uploadFile(makeLocalAttachment());
  for (const text of ['H', 'Hi', 'Hi @max']) type(composer, text);
  await chooseFirst(composer);
  await expect.poll(() => storedText(service)).toBe('Hi @Max ');
  expect(service.callsOf('saveDraft')).toHaveLength(1);

  const other = await openComposer(service);
  expect(other.composer.textComposer.text).toBe('Hi @Max ');
  expect(other.composer.draftId).toBeDefined();
  await other.composer.send();
  expect(service.callsOf('sendMessage')[0]?.content).toMatchObject({
    quoted_message_id: quoted.id,
    mentioned_user_ids: ['max'],
    attachments: [{ type: 'image' }],
  });
  await expect.poll(() => composer.compositionIsEmpty).toBe(true);
  expect(service.callsOf('saveDraft')).toHaveLength(2);
});

test('what was typed last is saved when its writer is signed out at once, and only then', async () => {
  const { client, composer, leave, service } = await openComposer();
  type(composer, 'Half a th');
  await client.disconnectUser();
  leave();
  await expect.poll(() => storedText(service)).toBe('Half a th');
  await client.connectUser(ME, 'made-up');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(service.callsOf('saveDraft')).toHaveLength(1);
});

test("another phone's draft never overwrites what is being typed", async () => {
  const { composer, service } = await openComposer();
  type(composer, 'Mine');
  service.saveDraft(FAMILY_CID, { text: 'Theirs' });
  await expect.poll(() => storedText(service)).toBe('Mine');
  expect(composer.textComposer.text).toBe('Mine');
});

describe("another phone's draft meets a text that someone has only paused in", () => {
  async function pauseBesideTheirs() {
    const setup = await openComposer();
    const { channel, composer, service } = setup;
    type(composer, 'Mine');
    await expect.poll(() => composer.draftId).toBeDefined();
    service.saveDraft(FAMILY_CID, { text: 'Theirs' });
    await expect.poll(() => channel.draft.getLatestValue().draft?.message?.text).toBe('Theirs');
    expect(composer.textComposer.text).toBe('Mine');
    return setup;
  }

  test('the text stays, also when that draft is sent', async () => {
    const { composer, service } = await pauseBesideTheirs();
    service.saveDraft(FAMILY_CID);
    await expect.poll(() => storedText(service)).toBe('Mine');
    expect(composer.textComposer.text).toBe('Mine');
  });

  test('sending the text does not throw that draft away', async () => {
    const { composer, service } = await pauseBesideTheirs();
    await composer.send();
    expect(composer.textComposer.text).toBe('Theirs');
    expect(storedText(service)).toBe('Theirs');
  });
});

test('a text that is written on by another phone follows that, and does not come back once it is sent', async () => {
  const { composer, service } = await openComposer();
  type(composer, 'We could');
  await expect.poll(() => composer.draftId).toBeDefined();
  for (const text of ['We could take the train', 'We take the train']) {
    service.saveDraft(FAMILY_CID, { text });
    await expect.poll(() => composer.textComposer.text).toBe(text);
  }
  service.saveDraft(FAMILY_CID);
  await expect.poll(() => composer.compositionIsEmpty).toBe(true);
  expect(service.callsOf('saveDraft')).toHaveLength(1);
});

test('a text that is changed on another phone does not come back there once it is sent', async () => {
  const { composer, service } = await openComposer();
  type(composer, 'We could take the train');
  await expect.poll(() => composer.draftId).toBeDefined();
  const other = await openComposer(service);
  await expect.poll(() => other.composer.textComposer.text).toBe('We could take the train');
  type(other.composer, 'Let us take the car');
  await expect.poll(() => composer.textComposer.text).toBe('Let us take the car');
  await other.composer.send();
  await expect.poll(() => composer.compositionIsEmpty).toBe(true);
  expect(storedText(service)).toBeUndefined();
});

test('a photo is not given up for a longer text that lacks it', async () => {
  const { channel, composer, service } = await openComposer();
  await composer.attachmentManager.uploadFile(makeLocalAttachment());
  type(composer, 'Look');
  await expect.poll(() => storedText(service)).toBe('Look');
  service.saveDraft(FAMILY_CID, { text: 'Look at this' });
  await expect.poll(() => channel.draft.getLatestValue().draft?.message?.text).toBe('Look at this');
  expect(composer.attachmentManager.attachments).toHaveLength(1);
});

test('a phone that was left alone takes over the newer draft', async () => {
  const { client, composer, service } = await openComposer();
  client.timers.timing.draftShelter = 500;
  type(composer, 'Mine');
  await expect.poll(() => composer.draftId).toBeDefined();
  service.saveDraft(FAMILY_CID, { text: 'Theirs' });
  await expect.poll(() => composer.textComposer.text).toBe('Theirs');
  expect(service.callsOf('saveDraft')).toHaveLength(1);
});

test('a slow save does not bring the text back after it was sent', async () => {
  const { composer, service, leave } = await openComposer();
  const release = service.hold('saveDraft');
  type(composer, 'On my way');
  leave();
  composer.registerSubscriptions();
  await composer.send();
  release();
  await expect.poll(() => service.callsOf('saveDraft')).toHaveLength(2);
  await expect.poll(() => storedText(service)).toBeUndefined();
  expect(composer.textComposer.text).toBe('');
});

test('a message that is sent without typing pause costs no draft request', async () => {
  const { composer, service, leave } = await openComposer();
  type(composer, 'Yes');
  await composer.send();
  leave();
  expect(service.callsOf('saveDraft')).toEqual([]);
});

test('throwing the draft away is tried again after a hiccup', async () => {
  const { composer, service } = await openComposer();
  service.saveDraft(FAMILY_CID, { text: 'On my way' });
  await expect.poll(() => composer.hasSendableData).toBe(true);
  const mend = service.fail('saveDraft', noNetworkError());
  await composer.send();
  await expect.poll(() => service.callsOf('saveDraft')).toHaveLength(1);
  mend();
  await expect.poll(() => storedText(service)).toBeUndefined();
});

test('a phone that missed the send does not save its old text again when the quoted message changes', async () => {
  const { composer, service, channel, leave } = await openComposer();
  const quoted = channel.messagePaginator.latestMessage!;
  composer.setQuotedMessage(quoted);
  type(composer, 'On my way');
  leave();
  await expect.poll(() => composer.draftId).toBeDefined();
  service.saveDraft(FAMILY_CID);
  service.edit(quoted.id, { text: 'I finish at five' });
  await expect.poll(() => composer.compositionIsEmpty).toBe(true);
  expect(storedText(service)).toBeUndefined();
});

describe('a save that arrives though its answer is lost', () => {
  /** The line dies under the save of "On my way", which the service gets only after what is done next. */
  async function loseAnswer(goOn: (composer: MessageComposer) => unknown) {
    const setup = await openComposer();
    const { client, composer, leave, service } = setup;
    client.timers.timing.draftShelter = 0;
    const mend = service.fail('saveDraft', noNetworkError());
    type(composer, 'On my way');
    leave();
    await expect.poll(() => service.callsOf('saveDraft')).toHaveLength(1);
    composer.registerSubscriptions();
    service.cut();
    goOn(composer);
    await new Promise((resolve) => setTimeout(resolve, 5));
    service.saveDraft(FAMILY_CID, { text: 'On my way' });
    mend();
    service.restore();
    return setup;
  }

  test('does not bring back what was sent meanwhile', async () => {
    const { composer, service } = await loseAnswer((composer) => composer.send());
    await expect.poll(() => service.callsOf('sendMessage')).toHaveLength(1);
    await expect.poll(() => storedText(service)).toBeUndefined();
    expect(composer.textComposer.text).toBe('');
  });

  test('does not bring back what was thrown away meanwhile', async () => {
    const { composer, service } = await loseAnswer((composer) => composer.clear());
    await expect.poll(() => storedText(service)).toBeUndefined();
    expect(composer.textComposer.text).toBe('');
  });

  test('does not take away what was typed meanwhile', async () => {
    const { composer, service } = await loseAnswer((composer) => type(composer, 'On my way home'));
    await expect.poll(() => storedText(service)).toBe('On my way home');
    expect(composer.textComposer.text).toBe('On my way home');
  });
});

test.each(['before', 'after'])(
  'what another phone made of a text %s it was sent without a connection is not thrown away with it',
  async (when) => {
    const { composer, service } = await openComposer();
    type(composer, 'By car');
    await expect.poll(() => composer.draftId).toBeDefined();
    service.cut();
    if (when === 'after') void composer.send();
    service.saveDraft(FAMILY_CID, { text: 'On foot' });
    await new Promise((resolve) => setTimeout(resolve, 5));
    if (when === 'before') void composer.send();
    service.restore();
    await expect.poll(() => composer.textComposer.text).toBe('On foot');
    expect(storedText(service)).toBe('On foot');
  },
);

test("another phone's draft that overtakes the answer to a save does not take the text along when it is sent", async () => {
  const { channel, composer, service } = await openComposer();
  const stop = channel.draft.subscribe(({ draft }) => {
    if (draft?.message?.text !== 'Mine') return;
    stop();
    service.saveDraft(FAMILY_CID, { text: 'Theirs' });
  });
  type(composer, 'Mine');
  await expect.poll(() => channel.draft.getLatestValue().draft?.message?.text).toBe('Theirs');
  await new Promise((resolve) => setTimeout(resolve, 5));
  service.saveDraft(FAMILY_CID);
  await expect.poll(() => storedText(service)).toBe('Mine');
  expect(composer.textComposer.text).toBe('Mine');
});
