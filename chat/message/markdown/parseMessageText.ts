import { blockRules } from './blockRules';
import { createParser } from './createParser';
import { generateMarkdownText, MAY_HOLD_ADDRESS } from './generateMarkdownText';
import { inlineRules } from './inlineRules';
import { textNode } from './nesting';
import type { MarkdownNode, MarkdownRules, MentionForm, ParseState } from './types';

/** About one view for each point: more than anyone types, and few enough to mount within a fling. */
const BUDGET = 300;
const REMEMBERED_TEXTS = 1000;
const MAY_HOLD_MARKUP = /[*_~`|\t\r\f\uFFFC]|\]\(|\n\s|^\s*(?:[#>-]|\d+\.)/;

// Apps place rules of their own among these by `order`, so each keeps its number.
const KIT_RULES: MarkdownRules = { ...blockRules, ...inlineRules };

function toMentionForms(names: string[]): MentionForm[] {
  return names
    .map((name) => ({ shown: `@${name}`, written: generateMarkdownText(`@${name}`) ?? '' }))
    .sort((a, b) => b.written.length - a.written.length);
}

function createRememberingParser(appRules: MarkdownRules) {
  const names = Object.keys({ ...KIT_RULES, ...appRules });
  const rules = Object.fromEntries(names.map((name) => [name, { ...KIT_RULES[name], ...appRules[name] }]));
  const parse = createParser(rules);
  // A row that scrolls away and back is mounted anew, so its text is remembered here and not by its view.
  const remembered = new Map<string, MarkdownNode[]>();

  return (text: string, mentioned: string[], isPassing: boolean) => {
    const key = JSON.stringify([text, mentioned]);
    const known = remembered.get(key);
    if (known) return known;
    const state: ParseState = {
      budget: BUDGET,
      depth: 0,
      inline: false,
      mentions: toMentionForms(mentioned),
    };
    const nodes: MarkdownNode[] = parse(generateMarkdownText(text) ?? '', state);
    if (isPassing) return nodes;
    if (remembered.size >= REMEMBERED_TEXTS) remembered.delete(remembered.keys().next().value ?? '');
    remembered.set(key, nodes);
    return nodes;
  };
}

const NO_RULES: MarkdownRules = {};
const parsers = new WeakMap<MarkdownRules, ReturnType<typeof createRememberingParser>>();

/**
 * The nodes of a message's text, in which "@" and one of the `mentioned` names is a mention. A text that `isPassing`
 * is not remembered: the steps of one streamed answer would push out every other message.
 */
export function parseMessageText(
  text: string,
  mentioned: string[] = [],
  givenRules?: MarkdownRules | null,
  isPassing = false,
): MarkdownNode[] {
  const appRules = givenRules ?? NO_RULES;
  if (appRules === NO_RULES && !MAY_HOLD_MARKUP.test(text) && !MAY_HOLD_ADDRESS.test(text)) {
    const plain = text.trim();
    return plain ? [{ type: 'paragraph', content: [textNode(plain)] }] : [];
  }
  const parse = parsers.get(appRules) ?? createRememberingParser(appRules);
  parsers.set(appRules, parse);
  return parse(text, mentioned, isPassing);
}
