import type { MouseEvent } from 'react';
import type { TextInputProps, TextStyle, ViewProps } from 'react-native';
import type { textBox as phoneTextBox } from './textBox';

// Safari has ended the composition by the time it reports the key that confirmed it; only this code tells.
const COMPOSING_KEY_CODE = 229;

/** A page out of sight draws no frames at all. */
const LONGEST_FRAME_MS = 100;

const sizesItself = CSS.supports('field-sizing', 'content');
const hasHardwareKeyboard = () => !matchMedia('(pointer: coarse)').matches;

export const textBox: typeof phoneTextBox = {
  // The toolkit's `dir="auto"` has the box styled anew for every letter; `unicodeBidi` directs the text as well.
  growingProps: { dir: null, rows: 1 } as TextInputProps,
  growingStyle: {
    fieldSizing: 'content',
    outlineStyle: 'none',
    // The line being written keeps clear of the box's edge once the text scrolls.
    scrollPaddingBlock: '0.75em',
    scrollbarWidth: 'thin',
    unicodeBidi: 'plaintext',
  } as object as TextStyle,

  // On the next turn it would hold up the very frame that shows the letter.
  afterLetter(work) {
    let timer = setTimeout(work, LONGEST_FRAME_MS);
    const frame = requestAnimationFrame(() => {
      clearTimeout(timer);
      timer = setTimeout(work);
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  },

  write(input, text) {
    // Writing the text that is there already would end a word that an input method is composing.
    if (input instanceof HTMLTextAreaElement && input.value !== text) input.value = text;
  },

  fitToText(input) {
    if (sizesItself || !(input instanceof HTMLElement)) return;
    input.style.height = 'auto';
    input.style.height = `${input.scrollHeight}px`;
  },

  selectionOf: (input) =>
    input instanceof HTMLTextAreaElement
      ? { start: input.selectionStart, end: input.selectionEnd }
      : undefined,

  placeCaret(input, offset) {
    if (!(input instanceof HTMLTextAreaElement)) return;
    input.setSelectionRange(offset, offset);
    if (offset === input.value.length) input.scrollTop = input.scrollHeight;
  },

  keepsFocus: {
    onMouseDown(event: MouseEvent<HTMLElement>) {
      if (!(event.target as Element).matches('input, textarea')) event.preventDefault();
    },
  } as ViewProps,

  hasHardwareKeyboard,

  hardwareKeyOf({ nativeEvent }) {
    const { isComposing, key, keyCode, repeat, shiftKey } = nativeEvent as KeyboardEvent;
    if (isComposing || keyCode === COMPOSING_KEY_CODE || !hasHardwareKeyboard()) return undefined;
    return { isRepeated: repeat, name: key, withShift: shiftKey };
  },
};
