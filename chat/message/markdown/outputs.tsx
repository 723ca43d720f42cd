/*
 * Turns parsed nodes into React Native views and text. `createOutput` returns one function that
 * calls itself by way of the node functions: each is handed `output` and draws with it what its
 * node holds, down to plain strings. The styles travel along in `state`.
 */
import { Text, View } from 'react-native';
import { drawEach } from './drawEach';
import { ListOutput } from './ListOutput';
import { MarkdownReactiveScrollView } from './MarkdownReactiveScrollView';
import { MarkdownTable } from './MarkdownTable';
import type { MarkdownRules, NodeOutput, Output } from './types';
import { getOpposedDirection } from './words';

const span: NodeOutput = (node, output, state) => (
  <Text style={state.styles[node.type]}>{output(node.content, state)}</Text>
);

const list: NodeOutput = (node, output, state) => (
  <ListOutput node={node} output={output} state={state} styles={state.styles} />
);

const OUTPUTS: Record<string, NodeOutput> = {
  blockQuote: (node, output, state) => (
    <View style={state.styles.blockQuoteSection}>
      <View style={state.styles.blockQuoteSectionBar} />
      <View style={state.styles.blockQuoteText}>{output(node.content, state)}</View>
    </View>
  ),
  codeBlock: (node, output, state) => (
    <MarkdownReactiveScrollView>
      <Text style={state.styles.codeBlock}>{output(node.content, state)}</Text>
    </MarkdownReactiveScrollView>
  ),
  // Later styles win, so the entry for the level can change the size while the colour of `text`
  // stays. The direction is false unless the words run against the interface, and React Native
  // skips a false style.
  heading: (node, output, state) => (
    <Text
      style={[
        state.styles.text,
        state.styles.heading,
        state.styles[`heading${node.level}`],
        getOpposedDirection(node.content),
      ]}
    >
      {output(node.content, state)}
    </Text>
  ),
  list,
  sublist: list,
  table: (node, output, state) => (
    <MarkdownReactiveScrollView>
      <MarkdownTable node={node} output={output} state={state} styles={state.styles} />
    </MarkdownReactiveScrollView>
  ),
  // Words take their style from the text around them, which saves a view in every bubble.
  text: (node, output, state) => output(node.content, state),
};

/** Draws a node by the app's rule, else by `outputs`, else by the default; any other is a span in its own style. */
export function createOutput(outputs: Record<string, NodeOutput>, appRules?: MarkdownRules): Output {
  const output: Output = (content, state) => {
    if (typeof content !== 'object') return content;
    if (!Array.isArray(content)) {
      const { type } = content;
      // An app's rule that sets only `match` or `parse` has no `output`, so the search goes on to
      // the next source.
      return (appRules?.[type]?.output ?? outputs[type] ?? OUTPUTS[type] ?? span)(content, output, state);
    }
    // Each node gets its own copy of the state, so a key set for one sibling does not reach the
    // next.
    return drawEach(content, (node, key) => output(node, { ...state, key }));
  };
  return output;
}
