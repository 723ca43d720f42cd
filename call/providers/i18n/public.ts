export { type I18n, type I18nProviderProps, useI18n } from './I18nContext';
export { type Translations, translations } from './translations';
