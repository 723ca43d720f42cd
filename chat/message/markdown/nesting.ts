/*
 * Runs the parser on the text inside a node, passing one and the same `ParseState` object down, so
 * that what a nested parse takes from `budget` is gone for the rest of the message too.
 */
import type { MarkdownNode, Parse, ParseState } from './types';

export const textNode = (content: string): MarkdownNode => ({ type: 'text', content });

function joinTexts(nodes: MarkdownNode[]) {
  const joined: MarkdownNode[] = [];
  for (const node of nodes) {
    const last = joined.at(-1);
    if (node.type === 'text' && last?.type === 'text')
      joined[joined.length - 1] = textNode(`${last.content}${node.content}`);
    else joined.push(node);
  }
  return joined;
}

function parseAs(
  scope: Pick<ParseState, 'depth' | 'inline'>,
  parse: Parse,
  source: string,
  state: ParseState,
) {
  const { depth, inline } = state;
  const nodes = parse(source, Object.assign(state, scope, { prevCapture: null }));
  // Puts back `depth` and `inline` for the caller's next node, while `budget` keeps its new value.
  Object.assign(state, { depth, inline });
  return nodes;
}

export const parseInline = (parse: Parse, source: string, state: ParseState) =>
  joinTexts(parseAs({ depth: state.depth, inline: true }, parse, source.trim(), state));

/** Parses the lines inside a quote or a list item. */
export const parseBlocks = (parse: Parse, lines: string[], state: ParseState) =>
  parseAs({ depth: state.depth + 1, inline: false }, parse, `${lines.join('\n')}\n\n`, state);
