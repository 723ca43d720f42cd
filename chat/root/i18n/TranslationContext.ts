import { useContext } from 'react';
import { createScopedContext } from '../contexts/scopedContext';
import type { I18nState } from './BaseI18n';
import { Draveli18n } from './Draveli18n';

export const DEFAULT_USER_LANGUAGE = 'en';

export interface TranslationContextValue extends I18nState {
  /** Picks among the translations that the service stores with a message; it does not change what `t` speaks. */
  userLanguage: string;
}

const standAlone: TranslationContextValue = {
  ...new Draveli18n().state.getLatestValue(),
  userLanguage: DEFAULT_USER_LANGUAGE,
};

/** Read directly it never fails: outside every provider it holds an English translator. */
export const TranslationContext = createScopedContext('TranslationContext', standAlone);
export const TranslationProvider = TranslationContext.Provider;

export function useTranslationContext(): TranslationContextValue {
  const value = useContext(TranslationContext);
  if (value === standAlone) {
    throw new Error('The useTranslationContext hook was called outside the TranslationContextProvider');
  }
  return value;
}
