import { textNode } from './nesting';
import type { Capture, MarkdownNode, MarkdownRules, Parse, ParseRule, ParseState } from './types';

interface NamedRule extends ParseRule {
  name: string;
}

/** By their order; those that share a number by their names. A rule that only draws has nothing to read. */
function sortRules(rules: MarkdownRules): NamedRule[] {
  const named = Object.keys(rules)
    .sort()
    .flatMap((name) => {
      const { match, order = 0, parse } = rules[name] ?? {};
      return match && parse ? [{ match, name, order, parse }] : [];
    });
  return named.sort((a, b) => a.order - b.order);
}

/** An app's pattern may match further on, or nothing at all. */
const leadsOn = (capture: Capture | null): capture is Capture =>
  Boolean(capture?.[0] && !('index' in capture && capture.index));

const evenOut = (text: string) => text.replace(/\r\n?/g, '\n').replace(/\f/g, '').replace(/\t/g, '    ');

/** Reads a text from start to end: the first rule that matches takes its part, and the next begins behind that. */
export function createParser(rules: MarkdownRules): Parse {
  const sorted = sortRules(rules);

  /** Adds what the source begins with to the nodes, and gives its length. */
  function takeNext(source: string, state: ParseState, nodes: MarkdownNode[]): number {
    for (const rule of sorted) {
      const capture = rule.match(source, state);
      if (!leadsOn(capture)) continue;
      const found = rule.parse(capture, parse, state);
      if (Array.isArray(found)) {
        nodes.push(...found);
      } else {
        // A copy of each node would take more time than all the rest.
        found.type ??= rule.name;
        nodes.push(found as MarkdownNode);
      }
      state.prevCapture = capture;
      return capture[0].length;
    }
    // An app may have narrowed the rule that takes whatever is left.
    nodes.push(textNode(source));
    return source.length;
  }

  function parse(source: string, state: ParseState) {
    const nodes: MarkdownNode[] = [];
    let rest = source;
    while (rest) rest = rest.slice(takeNext(rest, state, nodes));
    return nodes;
  }
  return (text, state) => parse(evenOut(`${text}\n\n`), state);
}
