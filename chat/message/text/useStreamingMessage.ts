import { useEffect, useRef, useState } from 'react';

const FENCE = '```';
const FIRST_HALF_OF_PAIR = /[\uD800-\uDBFF]/;

export interface StreamingPace {
  /** Milliseconds between two steps; 0 by default. */
  letterInterval?: number;
  /** Letters that each step reveals; 2 by default. */
  renderingLetterCount?: number;
}

/** Half an emoji would be drawn as a broken sign. */
const startOf = (text: string, length: number) =>
  text.slice(0, FIRST_HALF_OF_PAIR.test(text.charAt(length - 1)) ? length + 1 : length);

const withClosedCode = (text: string) => (text.split(FENCE).length % 2 === 0 ? text + FENCE : text);

/** The first text shows whole. What it grows by is revealed step by step. */
export function useStreamingMessage({
  letterInterval = 0,
  renderingLetterCount = 2,
  text,
}: StreamingPace & { text: string }) {
  const [streamedMessageText, setStreamedMessageText] = useState(text);
  const cursor = useRef(text.length);

  useEffect(() => {
    const timer = setInterval(() => {
      if (cursor.current >= text.length) clearInterval(timer);
      const revealed = startOf(text, cursor.current + renderingLetterCount);
      cursor.current = revealed.length;
      setStreamedMessageText(withClosedCode(revealed));
    }, letterInterval);
    return () => clearInterval(timer);
  }, [letterInterval, renderingLetterCount, text]);

  return { streamedMessageText };
}
