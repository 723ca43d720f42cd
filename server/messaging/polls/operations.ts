import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { optionKey, POLL_LIMITS, VOTE_LIMIT_STATUS } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import { requireMayWrite } from '../channels/records';
import { cursor, id, inChannel, limit, newId } from '../fields';
import { alwaysWriting, reading, writing } from '../operation';
import { pageOf } from '../paging';
import type { Service } from '../service';
import { COMMENT, findPoll, type PollRow, pollBodyOf, requirePoll, toPoll, type VoteRow } from './records';
import { insertPoll, revisePoll } from './store';

const words = (what: string, most: number) =>
  z
    .string()
    .trim()
    .min(1, 'Write something first.')
    .max(most, `${what} can have at most ${most} characters.`);

const TOO_MANY_OPTIONS = `A poll can have at most ${POLL_LIMITS.options} options.`;
const optionText = words('An option', POLL_LIMITS.option_length);
const onPoll = z.object({ poll_id: id });

const NEW_POLL = z.object({
  name: words('A question', POLL_LIMITS.name_length),
  options: z.array(optionText).min(1).max(POLL_LIMITS.options, TOO_MANY_OPTIONS),
  enforce_unique_vote: z.boolean(),
  max_votes_allowed: z.int().min(0).max(POLL_LIMITS.options),
  voting_visibility: z.enum(['anonymous', 'public']),
  allow_user_suggested_options: z.boolean(),
  allow_answers: z.boolean(),
});

const toOption = (text: string) => ({ id: randomUUID(), text });

function requireDistinct(texts: string[]) {
  if (new Set(texts.map(optionKey)).size < texts.length)
    throw new Refused(400, 'That option already exists.');
}

function requireOpen(service: Service, pollId: string, userId: string) {
  const row = requirePoll(service, pollId, userId);
  const poll = pollBodyOf(row);
  if (poll.is_closed) throw new Refused(403, 'This poll has ended.');
  return { row, poll };
}

function requireMayAdd(service: Service, pollId: string, userId: string) {
  const open = requireOpen(service, pollId, userId);
  requireMayWrite(service, open.row.cid, userId);
  return open;
}

const ownVotes = ({ db }: Service, { id }: PollRow, userId: string) =>
  db.all<VoteRow>('SELECT * FROM poll_votes WHERE poll_id = ? AND user_id = ?', id, userId);

function storeVote(service: Service, row: PollRow, vote: Omit<VoteRow, 'poll_id'>) {
  service.db.run(
    `REPLACE INTO poll_votes (id, poll_id, user_id, option_id, answer_text, created_at, updated_at)
     VALUES (@id, @poll_id, @user_id, @option_id, @answer_text, @created_at, @updated_at)`,
    { ...vote, poll_id: row.id },
  );
  revisePoll(service, row, vote.user_id);
}

export const pollOperations = {
  createPoll: writing(
    inChannel.extend({ id: newId, poll: NEW_POLL }),
    (service, { cid, id, poll }, { userId }) => {
      requireMayWrite(service, cid, userId);
      requireDistinct(poll.options);
      const row =
        findPoll(service, id) ??
        insertPoll(
          service,
          { id, cid, created_by_id: userId },
          {
            ...poll,
            options: poll.options.map(toOption),
            max_votes_allowed: poll.enforce_unique_vote ? 0 : poll.max_votes_allowed,
            is_closed: false,
          },
        );
      if (row.created_by_id !== userId || row.cid !== cid)
        throw new Refused(409, 'Another poll has that id.');
      return { poll: toPoll(service, row, userId) };
    },
  ),

  castPollVote: writing(onPoll.extend({ option_id: id }), (service, { poll_id, option_id }, { userId }) => {
    const { row, poll } = requireMayAdd(service, poll_id, userId);
    if (!poll.options.some((option) => option.id === option_id))
      throw new Refused(404, 'That option is not in this poll.');
    const own = ownVotes(service, row, userId).filter((vote) => vote.option_id !== COMMENT);
    if (own.some((vote) => vote.option_id === option_id)) return;
    if (poll.max_votes_allowed && own.length >= poll.max_votes_allowed)
      throw new Refused(VOTE_LIMIT_STATUS, 'Take one of your votes back first.');
    const moved = poll.enforce_unique_vote ? own[0] : undefined;
    const { time } = service.journal.next();
    storeVote(service, row, {
      id: moved?.id ?? randomUUID(),
      user_id: userId,
      option_id,
      answer_text: null,
      created_at: time,
      updated_at: time,
    });
  }),

  removePollVote: alwaysWriting(
    onPoll.extend({ option_id: id.optional() }),
    (service, { poll_id, option_id = COMMENT }, { userId }) => {
      const { row } = requireOpen(service, poll_id, userId);
      const sql = 'DELETE FROM poll_votes WHERE poll_id = ? AND user_id = ? AND option_id = ?';
      if (service.db.run(sql, poll_id, userId, option_id)) revisePoll(service, row, userId);
    },
  ),

  addPollAnswer: writing(
    onPoll.extend({ text: words('A comment', POLL_LIMITS.answer_length) }),
    (service, { poll_id, text }, { userId }) => {
      const { row, poll } = requireMayAdd(service, poll_id, userId);
      if (!poll.allow_answers) throw new Refused(403, 'This poll takes no comments.');
      const earlier = ownVotes(service, row, userId).find((vote) => vote.option_id === COMMENT);
      const { time } = service.journal.next();
      storeVote(service, row, {
        id: earlier?.id ?? randomUUID(),
        user_id: userId,
        option_id: COMMENT,
        answer_text: text,
        created_at: earlier?.created_at ?? time,
        updated_at: time,
      });
    },
  ),

  addPollOption: writing(onPoll.extend({ text: optionText }), (service, { poll_id, text }, { userId }) => {
    const { row, poll } = requireMayAdd(service, poll_id, userId);
    if (!poll.allow_user_suggested_options) throw new Refused(403, 'This poll takes no further options.');
    if (poll.options.length >= POLL_LIMITS.options) throw new Refused(400, TOO_MANY_OPTIONS);
    const options = [...poll.options, toOption(text)];
    requireDistinct(options.map((option) => option.text));
    revisePoll(service, row, userId, { options });
  }),

  closePoll: alwaysWriting(onPoll, (service, { poll_id }, { userId }) => {
    const row = requirePoll(service, poll_id, userId);
    if (row.created_by_id !== userId) throw new Refused(403, 'You can only end your own polls.');
    if (!pollBodyOf(row).is_closed) revisePoll(service, row, userId, { is_closed: true });
  }),

  queryPollVotes: reading(
    onPoll.extend({ answers: z.boolean(), option_id: id.optional(), limit, next: cursor }),
    (service, { poll_id, answers, option_id, ...page }, { userId }) => {
      const { votes } = toPoll(service, requirePoll(service, poll_id, userId), userId);
      const wanted = votes.filter((vote) =>
        answers ? !vote.option_id : vote.option_id && (!option_id || vote.option_id === option_id),
      );
      const { items, next } = pageOf(wanted, (vote) => vote.updated_at, page);
      return { votes: items, next };
    },
  ),
};
