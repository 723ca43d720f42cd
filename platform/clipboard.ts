import { moduleOf } from './optionalModules';

/** Answers whether the text is now on the clipboard. */
export const copyText = async (text: string): Promise<boolean> => moduleOf('clipboard').setStringAsync(text);
