import type { PushNotice } from '../../clients/protocol';
import { appState, tray } from '../../platform';
import { callKit } from '../calls/callKit';
import { saved, server } from '../circle/circle';
import { TEXTS } from '../texts';

const CHANNELS = {
  message: { id: 'vinto_messages', name: TEXTS.notifications.messages },
  missed: { id: 'vinto_missed_calls', name: TEXTS.notifications.missedCalls },
};
/** So long a message's push waits for the server's word. */
const ANSWER_MS = 3000;

/** The ids of what this run of the app has shown. A push may come after the app asked for it. */
const shown = new Set<string>();
/** Of these the messages that were shown without their words, since the server was slow to say them. */
const wordless = new Set<string>();

async function show(notice: PushNotice) {
  const { id = '', kind, to, cid, title, body, at } = notice;
  const isUpdate = wordless.delete(id);
  if (shown.has(id) && !isUpdate) return;
  if (id) shown.add(id);
  // The server may not have learnt of a sign-out, and a push may be older than one.
  const me = await saved.me();
  if (me?.id !== to || me.status !== 'member') return;
  if (kind !== 'message') await callKit.parts?.CallKitConfig.onCallPush(notice);
  if ((kind === 'message' || kind === 'missed') && !appState.isActive())
    await tray.show({ cid, title, body, at, isUpdate, channel: CHANNELS[kind] });
}

const isRing = ({ kind }: PushNotice) => kind === 'ring';

/** Android drops some pushes, such as those that come while another starts the app. So each one asks for the others. */
async function showAll(notices: (PushNotice & { id: string })[]): Promise<void> {
  if (notices.length === 0) return;
  const others = server.pushes(notices.map(({ id }) => id)).catch(() => []);
  // Rings come last: the sound of a later notification would end theirs, and each lasts as long as it rings.
  await Promise.all(notices.filter((notice) => !isRing(notice)).map(show));
  await Promise.all([...notices.filter(isRing).map(show), others.then(showAll)]);
}

/** A phone's push, as text. Settles when all that it led to is done. */
export async function takePush(text: string): Promise<void> {
  const pushed: PushNotice = JSON.parse(text);
  const { id } = pushed;
  // An older server gives none, and keeps nothing to ask for.
  if (!id) return show(pushed);
  // A call cannot wait, and its ring asks the call service.
  if (pushed.kind !== 'message') return showAll([{ ...pushed, id }]);
  // The message may have been read or deleted since, or this phone signed out. Without an answer the push itself counts.
  const answer = server.pushes([]).catch(({ status }) => (status === 401 ? [] : undefined));
  const silence = new Promise<undefined>((resolve) => setTimeout(resolve, ANSWER_MS));
  if (!(await Promise.race([answer, silence])) && !shown.has(id)) {
    await show(pushed);
    wordless.add(id);
  }
  await showAll((await answer) ?? []);
}
