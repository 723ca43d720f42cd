import type { TextComposer, TextSelection, Unsubscribe } from '../../../clients/chat';
import { onPageClose, textBox } from '../../../platform';

/** Of the box that was typed in last, since two screens may show one chat. */
const reports = new WeakMap<TextComposer, () => void>();

/** Whoever acts on a composer's text calls this first, or the letters that its box still holds would be missing. */
export const reportTyping = (composer: TextComposer): void => reports.get(composer)?.();

/**
 * Stands between a text box and a text composer. The box never waits for the composer: a keystroke's two events,
 * text and caret, reach it as one report once the letter shows.
 */
export class TypingReporter {
  private text = '';
  private selection: TextSelection = { start: 0, end: 0 };
  /** Set while something waits to be reported. */
  private cancel?: () => void;

  constructor(private readonly composer: TextComposer) {}

  readonly noteText = (text: string, selection = this.selection): void => {
    this.selection = selection;
    this.text = text;
    this.reportLater();
  };

  readonly noteSelection = (selection: TextSelection): void => {
    this.selection = selection;
    this.composer.setSelection(selection);
    this.reportLater();
  };

  readonly report = (): void => {
    if (!this.cancel) return;
    this.cancel();
    this.cancel = undefined;
    this.composer.handleChange({ selection: this.selection, text: this.text });
  };

  /** Hands `show` the composer's text now, and then every text that the composer sets by itself. */
  follow(show: (text: string, caret: number) => void): Unsubscribe {
    let known: string | undefined;
    const takeOver = () => {
      const { caret, text } = this.composer;
      const hasUnreportedLetters = Boolean(this.cancel) && this.text !== known;
      const isNew = known === undefined || (text !== this.text && !hasUnreportedLetters);
      known = text;
      if (!isNew) return;
      this.text = text;
      this.selection = { start: caret, end: caret };
      show(text, caret);
    };
    const undos = [this.composer.state.subscribe(takeOver), onPageClose(this.report)];
    takeOver();
    return () => {
      for (const undo of undos) undo();
      this.report();
    };
  }

  private reportLater(): void {
    reports.set(this.composer, this.report);
    this.cancel ??= textBox.afterLetter(this.report);
  }
}
