import { createContext, type PropsWithChildren, useContext, useMemo } from 'react';
import type { Translations } from './translations';
import { createTranslator, type Translate } from './translator';

export interface I18n {
  t: Translate;
}

const I18nContext = createContext<I18n>({ t: createTranslator() });

export interface I18nProviderProps {
  /** English when not given. */
  language?: string;
  /** The texts, by language and key. */
  translationsOverrides?: Translations;
  /** An app's own translator, which takes the place of `language` and `translationsOverrides`. */
  i18nInstance?: I18n;
}

export function I18nProvider({
  children,
  i18nInstance,
  language,
  translationsOverrides,
}: PropsWithChildren<I18nProviderProps>) {
  const value = useMemo(
    (): I18n => ({
      t: i18nInstance?.t.bind(i18nInstance) ?? createTranslator(translationsOverrides, language),
    }),
    [i18nInstance, language, translationsOverrides],
  );
  return <I18nContext value={value}>{children}</I18nContext>;
}

export const useI18n = () => useContext(I18nContext);
