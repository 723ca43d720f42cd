import type { Seq } from './records';
import type { TimestampNS } from './time';

export const POLL_LIMITS = { options: 50, name_length: 300, option_length: 200, answer_length: 1000 };

/** The status with which a vote beyond `max_votes_allowed` is refused. */
export const VOTE_LIMIT_STATUS = 409;

/** Two options with the same key are the same option. */
export const optionKey = (text: string): string => text.trim().toLowerCase();

export interface PollRules {
  /** One vote for each person, which a further one moves. */
  enforce_unique_vote: boolean;
  /** 0 for no limit. */
  max_votes_allowed: number;
  voting_visibility: 'anonymous' | 'public';
  allow_user_suggested_options: boolean;
  allow_answers: boolean;
}

export interface NewPoll extends PollRules {
  name: string;
  options: string[];
}

export interface PollOptionRecord {
  id: string;
  text: string;
  text_i18n?: Record<string, string>;
}

/** A vote for an option, or a comment. It keeps its id when it moves or is reworded. */
export interface PollVote {
  id: string;
  /**
   * In an anonymous poll only on the receiver's own, and only in what is sent to that person alone: a client
   * keeps it once seen.
   */
  user_id?: string;
  option_id?: string;
  answer_text?: string;
  answer_text_i18n?: Record<string, string>;
  /** A vote that moves counts as cast anew. */
  created_at: TimestampNS;
  updated_at: TimestampNS;
}

export interface PollRecord extends PollRules {
  id: string;
  cid: string;
  /** Absent until it is sent. */
  message_id?: string;
  name: string;
  name_i18n?: Record<string, string>;
  options: PollOptionRecord[];
  is_closed: boolean;
  /** All votes and comments, the one changed last at the end. */
  votes: PollVote[];
  created_by_id: string;
  created_at: TimestampNS;
  updated_at: TimestampNS;
  version: Seq;
}
