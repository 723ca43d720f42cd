import type { i18n } from 'i18next';
import type { runtimeDefaults } from './runtimeDefaults';

export type TextKey = keyof typeof runtimeDefaults;
export type DynamicKey = string & { readonly dynamicKey: true };
export type TextParameters = Record<string, unknown>;

export interface PluralParameters extends TextParameters {
  count: number;
  defaultValue_one: string;
  defaultValue_other: string;
}

/** The text of a key in the tables, else the English default, else the key itself, with "{{name}}" filled in. */
export interface Translator {
  (key: string, defaultText: string, parameters?: TextParameters): string;
  (key: string, parameters: PluralParameters): string;
  (key: TextKey | DynamicKey, parameters?: TextParameters): string;
}

/** Lets `t` take a key that is only known while running; any other key without a default must be in the table. */
export const asDynamicKey = (key: string) => key as DynamicKey;

const MOST_REMEMBERED_TEXTS = 1000;

const isPlain = (value: unknown) => typeof value === 'string' || typeof value === 'number';

export function createTranslator(engine: i18n): Translator {
  // Every row of a list asks for the same few texts, at most with a name or a count in them.
  const remembered = new Map<string, string>();

  return (key: string, second?: string | TextParameters, third?: TextParameters) => {
    const parameters = typeof second === 'object' ? second : third;
    // Other languages have plural forms that English lacks, such as Polish its "few".
    const defaultValue = typeof second === 'string' ? second : parameters?.defaultValue_other;
    const translate = () => engine.t(key, { defaultValue, ...parameters });
    if (parameters && !Object.values(parameters).every(isPlain)) return translate();

    const question = second || third ? JSON.stringify([key, defaultValue, parameters]) : key;
    const text = remembered.get(question) ?? translate();
    if (remembered.size >= MOST_REMEMBERED_TEXTS) remembered.clear();
    remembered.set(question, text);
    return text;
  };
}
