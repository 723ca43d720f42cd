/*
 * Keeps the text being written, the active command in front of it and the suggestion list for what
 * stands at the caret. A change goes through handleChange, which looks for a trigger at the caret,
 * starts a search in that trigger's source and publishes text and list together. A choice goes
 * through handleSelect, which finds the trigger again from the stored text and selection, so both
 * must be current by then. Chosen mentions are gathered beside the text and matched against it on
 * reading, so deleting a name is enough to drop its mention.
 */
import type { Command } from '../records';
import { findCommands } from '../search/CommandSearchSource';
import { LocalSearchSource } from '../search/LocalSearchSource';
import { StateStore } from '../store/StateStore';
import type { MessageComposer } from './MessageComposer';
import { type MentionFields, mentionFields, mentionsOf, mentionText } from './mentions';
import { findEmojis } from './suggestions/findEmojis';
import { findMentions } from './suggestions/findMentions';
import { findTrigger, type TypedTrigger } from './suggestions/findTrigger';
import type { MentionSuggestion, Suggestion, Suggestions, SuggestionTrigger } from './suggestions/types';

export interface TextSelection {
  start: number;
  end: number;
}

export interface TextComposerState {
  text: string;
  /**
   * Null and undefined both mean that no command is active; the getter below turns null into
   * undefined.
   */
  command?: Command | null;
  /** Absent while no list is to be shown. */
  suggestions?: Suggestions;
}

export class TextComposer {
  readonly state = new StateStore<TextComposerState>({ text: '' });
  // Not in the store: moving the caret redraws nothing.
  private selection: TextSelection = { start: 0, end: 0 };
  /**
   * Grows with each choice and is replaced only by load. Entries whose name has left the text, and
   * repeated ones, are sorted out in mentionFields.
   */
  private mentions: MentionSuggestion[] = [];
  private readonly sources: Record<SuggestionTrigger, LocalSearchSource<Suggestion>> = {
    '@': new LocalSearchSource<Suggestion>((query) => this.findPeople(query)),
    ':': new LocalSearchSource<Suggestion>(findEmojis),
    '/': new LocalSearchSource<Suggestion>((query) => findCommands(this.composer.channel, query)),
  };

  constructor(private readonly composer: MessageComposer) {}

  get text(): string {
    return this.state.getLatestValue().text;
  }

  /** Where the caret belongs, also after the composer has set the text itself. */
  get caret(): number {
    return this.selection.end;
  }

  get command(): Command | undefined {
    return this.state.getLatestValue().command ?? undefined;
  }

  /** The text as the service reads it, with the active command in front. */
  get fullText(): string {
    return this.command && this.text.trim() ? `/${this.command.name} ${this.text}` : this.text;
  }

  get mentionFields(): MentionFields {
    return mentionFields(this.text, this.mentions);
  }

  /** Stores the text in the same turn: the box takes over every change, and a late one would delete letters. */
  handleChange({ text, selection }: { text: string; selection: TextSelection }): void {
    const before = this.state.getLatestValue();
    // Stored before the trigger is looked for, because typedTrigger reads the caret from here.
    this.selection = selection;
    const suggestions = this.suggest(this.typedTrigger(text));
    // Comparing lists by identity works because suggest returns the very object shown when trigger
    // and query are unchanged.
    if (text === before.text && suggestions === before.suggestions) return;
    this.state.partialNext({ text, suggestions });
    if (text !== before.text) this.announceTyping();
  }

  setSelection(selection: TextSelection): void {
    this.selection = selection;
  }

  async handleSelect(suggestion: Suggestion): Promise<void> {
    const typed = this.typedTrigger(this.text);
    if (!typed) {
      this.closeSuggestions();
    } else if ('mentionType' in suggestion) {
      // Added before the text changes, so that mentionFields already counts it when the new text
      // is published.
      this.mentions = [...this.mentions, suggestion];
      this.replace(typed, mentionText(suggestion));
    } else if ('native' in suggestion) {
      this.replace(typed, suggestion.native);
    } else if (!this.composer.refuseCommand(suggestion)) {
      // The command trigger stands at the start of the text, so the cut counts from 0: for "/mu"
      // the query has 2 characters and 3 are dropped.
      const rest = this.text.slice(typed.query.length + 1).trimStart();
      this.setText(rest, rest.length, suggestion);
    }
  }

  /** The list stays shut until the text or the caret changes. */
  closeSuggestions(): void {
    this.state.partialNext({ suggestions: undefined });
  }

  /**
   * Leaves the text as it is, unlike a choice from the list, which cuts the typed part away.
   */
  setCommand(command: Command): void {
    this.state.partialNext({ command, suggestions: undefined });
  }

  clearCommand(): void {
    if (this.command) this.state.partialNext({ command: undefined });
  }

  /** Replaces everything by the text and mentions of a draft or message. */
  load({ text = '', ...fields }: MentionFields & { text?: string }): void {
    // Groups do not come back here, since mentionsOf builds none from mentioned_group_ids.
    this.mentions = mentionsOf(fields);
    this.setText(text, text.length, undefined);
  }

  /**
   * Publishes a whole new state, which also closes the list. It announces no typing, so loading a
   * draft does not look like a keystroke.
   */
  private setText(text: string, caret: number, command: Command | undefined): void {
    this.selection = { start: caret, end: caret };
    this.state.next({ text, command });
  }

  private replace({ start, query }: TypedTrigger, choice: string): void {
    const head = `${this.text.slice(0, start)}${choice} `;
    const tail = this.text.slice(start + 1 + query.length).replace(/^ /, '');
    this.setText(head + tail, head.length, this.command);
  }

  private typedTrigger(text: string): TypedTrigger | undefined {
    // A marked range has no single place to complete, so it closes the list.
    if (this.selection.start !== this.selection.end) return undefined;
    const typed = findTrigger(text, Math.min(this.selection.end, text.length));
    if (typed?.trigger === '/' && this.command) return undefined;
    if (typed?.trigger !== '@') return typed;
    // A name may hold blanks, so a mention ends only where one was chosen or no name fits any more.
    const isChosen = this.mentions.some((mention) =>
      `@${typed.query}`.startsWith(`${mentionText(mention)} `),
    );
    return isChosen || !this.findPeople(typed.query).length ? undefined : typed;
  }

  private suggest(typed: TypedTrigger | undefined): Suggestions | undefined {
    if (!typed) return undefined;
    const { trigger, query } = typed;
    const shown = this.state.getLatestValue().suggestions;
    if (shown?.trigger === trigger && shown.query === query) return shown;
    const searchSource = this.sources[trigger];
    // Runs when a list opens or its trigger changes, not at each further letter of a query.
    if (shown?.trigger !== trigger) searchSource.resetStateAndActivate();
    // Not awaited: the list is published with its source at once, and slower results, such as
    // emoji, appear in the source later.
    void searchSource.search(query);
    return { trigger, query, searchSource };
  }

  private findPeople(query: string): Suggestion[] {
    const { channel, client } = this.composer;
    const others = Object.values(channel.state.members).flatMap(({ user }) =>
      user && user.id !== client.userId && !user.deactivated_at ? [user] : [],
    );
    // Mentions of everybody need at least two others and no active command. In a direct chat 1 > 1
    // is false, so only the person is offered.
    return findMentions(query, others, others.length > 1 && !this.command);
  }

  private announceTyping(): void {
    const { channel, editedMessage, threadId } = this.composer;
    // Editing a sent message announces nothing to the others.
    if (editedMessage) return;
    if (this.text) channel.keystroke(threadId);
    else void channel.stopTyping(threadId);
  }
}
