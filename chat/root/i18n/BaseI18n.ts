import './pluralRules';
import { createInstance } from 'i18next';
import { StateStore } from '../../../clients/chat';
import { type DateTimeParser, defaultDateTimeParser } from './dateTimeParser';
import { createTranslator, type Translator } from './translator';

export const defaultLanguage = 'en';

export interface I18nOptions {
  DateTimeParser?: DateTimeParser;
  /** The language that the instance speaks for its whole life. */
  language?: string;
  /** English texts by key, for whatever `translations` lacks. */
  runtimeDefaults?: Record<string, string>;
  /** Texts of `language` by key; plural forms end in "_one", "_other" and so on. */
  translations?: Record<string, string>;
}

export interface I18nState {
  t: Translator;
  tDateTimeParser: DateTimeParser;
}

export class BaseI18n {
  readonly DateTimeParser: DateTimeParser;
  readonly language: string;
  readonly state: StateStore<I18nState>;
  private readonly started: Promise<unknown>;

  constructor({
    DateTimeParser = defaultDateTimeParser,
    language = defaultLanguage,
    runtimeDefaults = {},
    translations = {},
  }: I18nOptions = {}) {
    const engine = createInstance();
    // Started at once: a translator that arrived later would draw every view a second time.
    this.started = engine.init({
      initAsync: false,
      lng: language,
      fallbackLng: defaultLanguage,
      keySeparator: false,
      nsSeparator: false,
      interpolation: { escapeValue: false },
      resources: { [defaultLanguage]: { translation: { ...runtimeDefaults } } },
    });
    engine.addResourceBundle(language, 'translation', translations);

    const t = createTranslator(engine);
    const tDateTimeParser: DateTimeParser = (date) => DateTimeParser(date).locale(language);
    engine.services.formatter?.add('fromNow', (milliseconds: number) =>
      milliseconds ? tDateTimeParser(new Date(milliseconds)).from(new Date(0)) : t('duration.now'),
    );

    this.DateTimeParser = DateTimeParser;
    this.language = language;
    this.state = new StateStore({ t, tDateTimeParser });
  }

  /** Fails when the tables could not be taken up; the instance then keeps its state. */
  async init(): Promise<void> {
    await this.started;
  }
}
