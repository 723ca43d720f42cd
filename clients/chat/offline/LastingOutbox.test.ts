import type { TestPerson } from '../../../server/testing';
import { RequestError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { LocalAttachment } from '../records';
import { makeLocalAttachment } from '../testing';
import {
  compose,
  createGroup,
  eventually,
  open,
  type Phone,
  say,
  textsOf,
  withRealFamily,
} from '../testing/realFamily';
import type { OutgoingStorage } from './TaskStore';

const family = withRealFamily();
const never = () => new Promise<never>(() => {});

/** A browser's storage, in which several windows keep what they send. */
class Shelf {
  readonly entries = new Map<number, { text: string; window?: object }>();
  canKeepFiles = true;
  private lastId = 0;

  openWindow(): OutgoingStorage & { end(): void } {
    const { entries } = this;
    const window = {
      claim: async (_: string, inHand: number[]) => {
        const left = [...entries].filter(([id, entry]) => !entry.window && !inHand.includes(id));
        for (const [id, entry] of left) entries.set(id, { ...entry, window });
        return left.map(([id, { text }]) => ({ id, text }));
      },
      put: async (text: string, files: string[], id = ++this.lastId) => {
        if (files.length > 0 && !this.canKeepFiles) throw new Error('The disk is full.');
        entries.set(id, { text, window });
        return id;
      },
      remove: async (id: number) => void entries.delete(id),
      /** As a browser or phone ends it: from now on it writes nothing. */
      end() {
        Object.assign(window, { put: never, remove: never });
        for (const entry of entries.values()) if (entry.window === window) entry.window = undefined;
      },
    };
    return window;
  }
}

let shelf: Shelf;
beforeEach(() => {
  shelf = new Shelf();
});

async function openWindow(who: string | TestPerson) {
  const storage = shelf.openWindow();
  const phone = await family().connect(who, { client: { outgoingStorage: storage } });
  async function end() {
    await new Promise(setImmediate);
    storage.end();
    await phone.client.disconnectUser();
  }
  return { ...phone, end };
}

async function pair() {
  const anna = await openWindow('Anna');
  const ben = await family().connect('Ben');
  const annas = await createGroup(anna, [ben]);
  return { anna, ben, annas, bens: await open(ben, annas) };
}

const queued = (promise: Promise<unknown>) => void promise.catch(() => {});
const statesOf = ({ messagePaginator }: ChatChannel) =>
  messagePaginator.items?.map(({ text, status }) => `${text}: ${status}`);
const chatOf = ({ client }: Phone, { id }: ChatChannel) => client.channel('messaging', id);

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
  await eventually(() => shelf.entries.size).toBe(0);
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
  await eventually(() => shelf.entries.size).toBe(0);
});

test('what is corrected anew while an older correction goes out after a restart stays as it was said last', async () => {
  const { anna, annas, bens, localMessage } = await endWithCorrection();

  const again = await openWindow(anna.person);
  const { messageOperations } = chatOf(again, annas);
  await messageOperations.update({ localMessage: { ...localMessage, text: 'At eight' } });
  await eventually(() => shelf.entries.size).toBe(0);
  await eventually(() => textsOf(bens)).toEqual(['At eight']);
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

test('a refused message is there as failed after a restart, unless its chat is gone', async () => {
  const { anna, ben, annas, bens } = await pair();
  const lost = await createGroup(ben, [anna], 'Lost');
  anna.line.meddle = (send, name) =>
    name === 'sendMessage' ? Promise.reject(new RequestError('No.', 403)) : send();
  queued(say(annas, 'Refused'));
  queued(say(await open(anna, lost), 'Refused there'));
  await eventually(() =>
    [...shelf.entries.values()].filter(({ text }) => text.includes('hasFailed')),
  ).toHaveLength(2);
  await anna.end();
  await lost.removeMembers({ members: [anna.id] });
  await say(bens, 'Hello');

  const again = await openWindow(anna.person);
  const shown = chatOf(again, annas);
  await eventually(() => statesOf(shown)).toEqual(['Hello: received', 'Refused: failed']);
  await eventually(() => shelf.entries.size).toBe(1);
  await shown.messageOperations.retry({ localMessage: shown.messagePaginator.items![1]! });
  await eventually(() => textsOf(bens)).toEqual(['Hello', 'Refused']);
  await eventually(() => shelf.entries.size).toBe(0);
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
  await eventually(() => shelf.entries.size).toBe(0);
  expect(textsOf(chatOf(again, annas)) ?? []).toEqual([]);
});

test('a long upload holds up no other chat, and its words outlast a file that cannot be kept', async () => {
  const { anna, ben, annas, bens } = await pair();
  const others = await createGroup(ben, [anna], 'Others');
  const elsewhere = await open(anna, others);
  shelf.canKeepFiles = false;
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
