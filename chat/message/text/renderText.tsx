/*
 * Turns a message into pressable React Native text. The people and groups it mentions are gathered
 * once and used twice: their names tell the parser what counts as a mention, and the records give
 * a drawn mention its colour and press data. The parsed nodes then go through outputs made for
 * this message, together with the caller's own markdown rules.
 */
import type { ReactNode } from 'react';
import { type GestureResponderEvent, Text } from 'react-native';
import type { Message } from '../../../clients/chat';
import { isRightToLeft } from '../../../platform';
import type { MessageContextValue } from '../../root/contexts/MessageContext';
import type { MessagePressEvent } from '../../root/contexts/messagePress';
import { openUrlSafely } from '../../root/openUrlSafely';
import type { ChatTheme } from '../../theme/defaultTheme';
import type { MarkdownStyleSlots } from '../../theme/sections/styleSlots';
import { getMarkdownStyles } from '../markdown/markdownStyles';
import { createOutput } from '../markdown/outputs';
import { parseMessageText } from '../markdown/parseMessageText';
import type { MarkdownRules, NodeOutput } from '../markdown/types';
import { getOpposedDirection, getWords } from '../markdown/words';
import { linkKeyProps } from './linkKeyProps';
import {
  findMentioned,
  getMentionedEntities,
  getMentionNames,
  MENTION_COLORS,
  type MentionedEntity,
} from './mentions';

export interface RenderTextParams
  extends Partial<
    Pick<MessageContextValue, 'isMyMessage' | 'onLongPress' | 'onlyEmojis' | 'onPress' | 'preventPress'>
  > {
  /** The text is one step of a growing answer, and will not be drawn again. */
  isPassing?: boolean;
  markdownRules?: MarkdownRules;
  /** Should keep its identity: the style table is built once for each. */
  markdownStyles?: MarkdownStyleSlots;
  message: Partial<Message>;
  /** Shows only the first paragraph, cut to so many lines. */
  messageTextNumberOfLines?: number;
  /** Opens a link in place of the system. */
  onLink?: (url: string) => unknown;
  semantics: ChatTheme['semantics'];
}

/**
 * Builds the press props for a link or a mention. Only onPress receives the defaultHandler, so a
 * long press never carries the action that opens a link.
 */
function getPressHandlers(
  { onLongPress, onPress, preventPress }: RenderTextParams,
  { defaultHandler, ...press }: MessagePressEvent,
) {
  // Spreading undefined adds no props, so the text then has no press handlers at all.
  if (preventPress) return undefined;
  return {
    onLongPress: (event: GestureResponderEvent) => onLongPress?.({ ...press, event }),
    onPress: (event: GestureResponderEvent) => onPress?.({ ...press, defaultHandler, event }),
  };
}

/**
 * These outputs are made anew for each text, since they close over its handlers and its mentioned
 * entities.
 */
function getMessageOutputs(
  params: RenderTextParams,
  entities: MentionedEntity[],
): Record<string, NodeOutput> {
  const { messageTextNumberOfLines: lineLimit, onLink = openUrlSafely, semantics } = params;
  return {
    link: ({ content, target: url = '' }, output, state) => (
      <Text
        {...getPressHandlers(params, {
          additionalInfo: { url },
          // The link is not opened here. The onPress handler gets this function and decides
          // whether to call it.
          defaultHandler: () => onLink(url),
          emitter: 'textLink',
        })}
        {...linkKeyProps}
        role="link"
        style={state.styles.autolink}
        suppressHighlighting
      >
        {output(content, { ...state, withinLink: true })}
      </Text>
    ),
    mentions: ({ content }, _, { styles, withinLink }) => {
      const words = getWords(content);
      // Inside a link a mention stays plain words, so that the press belongs to the link around
      // it.
      if (withinLink) return words;
      const mentionedEntity = findMentioned(entities, words.slice(1));
      const user = mentionedEntity?.mentionType === 'user' ? mentionedEntity : undefined;
      return (
        <Text
          {...getPressHandlers(params, { additionalInfo: { mentionedEntity, user }, emitter: 'textMention' })}
          style={[
            styles.mentions,
            mentionedEntity && { color: semantics[MENTION_COLORS[mentionedEntity.mentionType]] },
          ]}
        >
          {words}
        </Text>
      );
    },
    // With a line limit, a paragraph whose key is not 0 is left out. A limit of 0 counts as none:
    // all paragraphs are drawn and numberOfLines stays undefined.
    paragraph: ({ content }, output, state) =>
      lineLimit && state.key !== 0 ? null : (
        <Text
          numberOfLines={lineLimit || undefined}
          style={[state.styles.paragraph, state.styles.text, getOpposedDirection(content)]}
        >
          {output(content, state)}
        </Text>
      ),
  };
}

/** Draws a message's text as markdown, with links and mentions that can be pressed. */
export function renderText(params: RenderTextParams): ReactNode {
  const {
    isMyMessage = false,
    isPassing,
    markdownRules,
    markdownStyles,
    message,
    onlyEmojis = false,
    semantics,
  } = params;
  const writingDirection = isRightToLeft() ? 'rtl' : 'ltr';
  const styles = getMarkdownStyles(semantics, { isMyMessage, onlyEmojis, writingDirection }, markdownStyles);
  const entities = getMentionedEntities(message);
  // Former names are passed too, so a mention written before someone was renamed is still
  // recognised.
  const nodes = parseMessageText(
    message.text ?? '',
    entities.flatMap(getMentionNames),
    markdownRules,
    isPassing,
  );
  return createOutput(getMessageOutputs(params, entities), markdownRules)(nodes, { styles });
}
