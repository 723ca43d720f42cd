import { StyleSheet } from 'react-native';
import { isRightToLeft } from '../../../platform';
import type { MarkdownNode } from './types';

type Content = MarkdownNode['content'];

const LETTER = /\p{L}/u;
const RIGHT_TO_LEFT_SCRIPT = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;

export const getWords = (content: Content = ''): string =>
  typeof content === 'string' ? content : content.map((node) => getWords(node.content)).join('');

/**
 * The style for words that run against the interface, whose direction would put their punctuation at the wrong end.
 * A sentence from right to left often begins with a Latin name, so in its own interface any of its letters decides.
 */
export function getOpposedDirection(content: Content) {
  const words = getWords(content);
  if (!RIGHT_TO_LEFT_SCRIPT.test(words)) return isRightToLeft() && LETTER.test(words) && styles.leftToRight;
  return !isRightToLeft() && RIGHT_TO_LEFT_SCRIPT.test(LETTER.exec(words)?.[0] ?? '') && styles.rightToLeft;
}

const styles = StyleSheet.create({
  leftToRight: { writingDirection: 'ltr' },
  rightToLeft: { writingDirection: 'rtl' },
});
