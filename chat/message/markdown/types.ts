import type { ReactNode } from 'react';
import type { MarkdownStyleSlots } from '../../theme/sections/styleSlots';

/** A piece of parsed text. `type` names the rule that draws it; the other fields belong to certain types. */
export interface MarkdownNode {
  type: string;
  content?: string | MarkdownNode[];
  /** Of a link. */
  target?: string;
  /** Of a heading, 1 to 6. */
  level?: number;
  items?: (MarkdownNode[] | null)[];
  ordered?: boolean;
  start?: number;
  header?: MarkdownNode[][];
  cells?: MarkdownNode[][][];
}

/** A name as it is shown, and as it stands in the prepared text. Both begin with "@". */
export interface MentionForm {
  shown: string;
  written: string;
}

export interface ParseState {
  /** What the text may still spend on markup. Once it is used up, the rest is drawn as it was typed. */
  budget: number;
  /** The number of quotes and lists around this place. */
  depth: number;
  inline: boolean;
  /** Longest first. */
  mentions: MentionForm[];
  prevCapture?: Capture | null;
}

export interface OutputState {
  /** The node's position in its sequence. */
  key?: number;
  styles: MarkdownStyleSlots;
  withinLink?: boolean;
  withinList?: boolean;
}

/** The text that a rule takes, followed by any parts of it. */
export type Capture = readonly [string, ...string[]] | RegExpExecArray;

export type Parse = (source: string, state: ParseState) => MarkdownNode[];

export type Output = (content: MarkdownNode | MarkdownNode['content'], state: OutputState) => ReactNode;

export type NodeOutput = (node: MarkdownNode, output: Output, state: OutputState) => ReactNode;

export interface ParseRule {
  match: (source: string, state: ParseState) => Capture | null;
  /** Rules with a lower number are tried first. */
  order: number;
  /** A node without a `type` gets the rule's name. */
  parse: (capture: Capture, parse: Parse, state: ParseState) => Partial<MarkdownNode> | MarkdownNode[];
}

/** By name. Each is laid over the kit's rule of that name field by field; a new name adds a rule. */
export type MarkdownRules = Record<string, Partial<ParseRule & { output: NodeOutput }>>;

/** What a rule's output hands to a view that draws its node. */
export interface MarkdownOutputProps {
  node: MarkdownNode;
  output: Output;
  state: OutputState;
  styles: MarkdownStyleSlots;
}
