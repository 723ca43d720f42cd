/*
 * Shows the common kinds of message side by side: runs by one sender, reactions, quotes,
 * attachments, and those that failed or were deleted. The rows in `STATES` are partial messages
 * that `MessageStates` draws, and the two helpers above them build the parts that would be long to
 * write out, namely reactions and runs.
 */
import { type ChatUser, type Message as MessageRecord, nowNs } from '../../clients/chat';
import { makeAttachment, makeMessage, people } from '../../clients/chat/testing';
import { MessageStates, type Row } from '../MessageStates';

const { anna, ben, otto, rose } = people;
const { file, image, link } = makeAttachment;

/**
 * Builds both the single reactions and their totals from one list, so that the two agree. Love
 * from Ben, love from Rose and wow from Otto give three entries in `latest_reactions`, and groups
 * of 2 for love and 1 for wow. A type given twice writes its group twice with the same count,
 * which does no harm.
 */
function reactions(...given: [type: string, user: ChatUser][]): Partial<MessageRecord> {
  // Read once, so that the reactions and the groups of one message share a single time.
  const at = nowNs();
  const count = (type: string) => given.filter(([other]) => other === type).length;
  return {
    latest_reactions: given.map(([type, user]) => ({
      created_at: at,
      message_id: '',
      type,
      updated_at: at,
      user,
      user_id: user.id,
    })),
    reaction_groups: Object.fromEntries(
      given.map(([type]) => [type, { count: count(type), first_reaction_at: at, last_reaction_at: at }]),
    ),
  };
}

/**
 * Makes three messages by one user that belong together. The tuple type demands exactly three
 * texts, one for each place: the first gets 'top' and the last 'bottom'.
 */
const run = (user: ChatUser, ...texts: [string, string, string]): Row[] =>
  (['top', 'middle', 'bottom'] as const).map((place, index) => ({
    props: { groupStyles: [place] },
    text: texts[index],
    user,
  }));

const question = makeMessage({ text: 'Who brings the cake on Sunday?', user: rose });
const photo = makeMessage({ attachments: [image()], text: '' });

/**
 * The result of `reactions` is spread into a row beside its text and user, since it is itself just
 * a part of a message. The long quote repeats a sentence nine times, which makes 225 characters.
 */
const STATES: Record<string, Row[]> = {
  Runs: [
    ...run(ben, 'Good morning!', 'We take the early train and should be with you before lunch.', 'OK'),
    ...run(anna, 'Lovely', 'Grandpa will fetch you from the station, so do not take a taxi.', 'See you!'),
  ],
  Emojis: [{ text: '🎉' }, { text: '❤️❤️', user: anna }],
  Reactions: [
    { text: 'OK', ...reactions(['like', anna]) },
    { text: 'She passed the exam!', user: anna, ...reactions(['love', ben], ['love', rose], ['wow', otto]) },
  ],
  Quotes: [
    { quoted_message: question, text: 'I do' },
    { quoted_message: makeMessage({ text: 'We take the early train. '.repeat(9) }), text: 'Good' },
    { quoted_message: photo, text: '👍', user: anna },
  ],
  Attachments: [
    { attachments: [image()], text: '' },
    {
      attachments: [image({ seed: 2 }), image({ seed: 3 }), image({ seed: 5 })],
      text: 'At the lake',
      user: anna,
    },
    { attachments: [file()], text: '' },
    { attachments: [link()], text: 'Try recipes.example/apple-pie', user: anna },
  ],
  'On its way, failed, bounced': [
    { status: 'sending', text: 'Nearly there', user: anna },
    { status: 'failed', text: 'Can you hear me?', user: anna },
    { moderation: { action: 'bounced' }, text: 'Press me', type: 'error', user: anna },
  ],
  'Edited, pinned, jumped to': [
    { message_text_updated_at: nowNs(), text: 'At five, not at four' },
    { pinned: true, pinned_by: rose, text: 'The key is under the blue pot' },
    { props: { isTargetedMessage: true }, user: anna },
  ],
  'With replies': [{ reply_count: 3, thread_participants: [rose, otto] }],
  'Deleted, blocked': [
    { type: 'deleted' },
    { type: 'deleted', user: anna },
    { moderation: { action: 'blocked' }, text: 'This message was blocked' },
  ],
  'Without spaces': [{ text: 'Donaudampfschifffahrtsgesellschaftskapitänswitwenrente' }],
};

export default function Messages() {
  return <MessageStates states={STATES} />;
}
