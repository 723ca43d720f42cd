/*
 * In a prepared text every backslash, backtick and opening square bracket belongs to one of three atoms: an
 * escape, a code span or a link. No rule may cut through an atom, or its markup would be drawn.
 */

const FENCE = '```';
export const FENCED_SPAN = `${FENCE}[\\s\\S]*?${FENCE}`;
export const MULTI_LINE_SPAN = `${FENCE}(?:(?!${FENCE})[^\\n])*\\n[\\s\\S]*?${FENCE}`;
export const CODE_SPAN = `${FENCED_SPAN}|\`[^\`\\n]*\``;
export const LINK = String.raw`\[((?:\\.|[^\\\]])*)\]\(((?:\\.|[^\\)])*)\)`;

/** Gives a search for `pattern` that passes over atoms. It finds the first match that `accepts` lets through. */
export function searchOutsideAtoms(pattern: string) {
  const search = new RegExp(String.raw`(${pattern})|\\.|${CODE_SPAN}|${LINK}`, 'g');
  return (source: string, accepts: (found: RegExpExecArray) => boolean = () => true): number => {
    search.lastIndex = 0;
    for (let found = search.exec(source); found; found = search.exec(source)) {
      if (found[1] !== undefined && accepts(found)) return found.index;
    }
    return -1;
  };
}

export const unescapeText = (text = '') => text.replace(/\\(.)/g, '$1');

/** The code of a span, without its backticks. */
export function getCode(span: string) {
  const ticks = span.startsWith(FENCE) ? FENCE.length : 1;
  return span.slice(ticks, -ticks);
}
