import type { ChatUser, Command } from '../../records';
import type { SearchSource } from '../../search/SearchSource';

export interface UserSuggestion extends ChatUser {
  mentionType: 'user';
  /** `parts` joined give the name; the part that equals `token` is the one that was typed. */
  tokenizedDisplayName?: { token: string; parts: string[] };
}

export type MentionSuggestion =
  | UserSuggestion
  | { id: string; mentionType: 'channel' }
  | { id: string; mentionType: 'here' }
  | { id: string; mentionType: 'role'; name: string }
  | { id: string; mentionType: 'user_group'; name: string; description?: string };

export interface EmojiSuggestion {
  id: string;
  /** The character itself. */
  native: string;
  name: string;
}

export type Suggestion = MentionSuggestion | EmojiSuggestion | Command;
export type SuggestionTrigger = '@' | ':' | '/';

export interface Suggestions {
  trigger: SuggestionTrigger;
  query: string;
  searchSource: SearchSource<Suggestion>;
}
