import type { TextInput, TextInputKeyPressEvent, TextInputProps, TextStyle, ViewProps } from 'react-native';

export interface HardwareKey {
  /** As a browser names it: "Enter", "ArrowUp", "Escape", "Tab". */
  name: string;
  /** It is still held, and reported once more. */
  isRepeated: boolean;
  withShift: boolean;
}

/** What a multi-line text input needs in order to behave alike on a phone and in a browser. */
export const textBox = {
  /** Spread on the input, last. It then is as high as its text, up to the maximum height of its style. */
  growingProps: {} as TextInputProps,
  growingStyle: {} as TextStyle,
  /** Does the work that a typed letter brings, and gives the undo. A phone draws the letter by itself meanwhile. */
  afterLetter(work: () => void): () => void {
    const timer = setTimeout(work);
    return () => clearTimeout(timer);
  },
  /** Puts a text into an input that has no `value` prop. A phone's input can only be told through that prop. */
  write: undefined as ((input: TextInput, text: string) => void) | undefined,
  /** To be called after the text has changed. A phone's input follows it by itself. */
  fitToText(_input: TextInput): void {},
  /** A browser's selection event comes a turn after the text's, so it is asked. A phone sends both together. */
  selectionOf: (_input: TextInput | null): { start: number; end: number } | undefined => undefined,
  placeCaret: (input: TextInput, offset: number): void => input.setSelection(offset, offset),
  /** Spread on a view, so that presses inside it leave the focus in the input. A phone never moves it. */
  keepsFocus: {} as ViewProps,
  /** Whether keys are expected to come from a real keyboard. A phone cannot tell. */
  hasHardwareKeyboard: (): boolean => false,
  /** Nothing for a touch keyboard, and nothing while an input method is composing a word. */
  hardwareKeyOf: (_event: TextInputKeyPressEvent): HardwareKey | undefined => undefined,
};
