import type { Translations } from './translations';

/** Gives the text for a key, with each `{{name}}` or `{{ name }}` filled in. */
export type Translate = (key: string, parameters?: Record<string, string | number>) => string;

const PLACEHOLDER = /\{\{\s*(\w+)\s*\}\}/g;

/** "de-AT" falls back to "de", then to English, then to the key itself. */
export function createTranslator(tables: Translations = {}, language = 'en'): Translate {
  const [family = language] = language.split('-');
  const texts = new Map(Object.entries({ ...tables.en, ...tables[family], ...tables[language] }));
  return (key, parameters = {}) =>
    (texts.get(key) ?? key).replace(PLACEHOLDER, (whole, name: string) => String(parameters[name] ?? whole));
}
