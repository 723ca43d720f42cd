import type { PollOptionRecord, PollRules, TimestampNS } from '../../protocol';
import type { ChatUser, I18nRecord } from '../records';

export type { PollOptionRecord };

/** A vote for an option, or a comment. */
export interface PollVoteRecord {
  id: string;
  option_id?: string;
  /** Absent on others' votes in an anonymous poll. */
  user?: ChatUser;
  answer_text?: string;
  answer_text_i18n?: I18nRecord;
  created_at: TimestampNS;
  updated_at: TimestampNS;
}

export const isVoteAnswer = (vote: Pick<PollVoteRecord, 'option_id'>): boolean => !vote.option_id;

export interface PollState extends Omit<PollRules, 'max_votes_allowed'> {
  name: string;
  name_i18n?: I18nRecord;
  options: PollOptionRecord[];
  is_closed: boolean;
  /** Absent or 0: no limit. */
  max_votes_allowed?: number | null;
  created_by?: ChatUser;
  answers_count: number;
  /** Without the comments. */
  vote_count: number;
  vote_counts_by_option: Record<string, number>;
  /** Newest first. */
  latest_votes_by_option: Record<string, PollVoteRecord[]>;
  maxVotedOptionIds: string[];
  ownVotesByOptionId: Record<string, PollVoteRecord>;
  ownAnswer?: PollVoteRecord;
}

export interface PollVoteQuery {
  filter?: { option_id?: string };
  options?: { limit?: number; next?: string };
  /** The service knows one order, the latest change first, in which no two records tie. */
  sort?: readonly { field: string; direction: 1 | -1 }[];
}

export interface PollVotePage {
  votes: PollVoteRecord[];
  /** Goes back unchanged; the last page has none. */
  next?: string;
}
