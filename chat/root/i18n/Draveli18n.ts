import { BaseI18n, defaultLanguage, type I18nOptions } from './BaseI18n';
import { getCalendarFormats, isSupportedDateTimeParser, updateCalendarFormats } from './dateTimeParser';
import { languageNameDefaults } from './languageNameDefaults';
import { runtimeDefaults } from './runtimeDefaults';

/** The kit's translator, with its English texts and calendar formats. */
export class Draveli18n extends BaseI18n {
  constructor(options: I18nOptions = {}) {
    super({
      ...options,
      runtimeDefaults: { ...languageNameDefaults, ...runtimeDefaults, ...options.runtimeDefaults },
    });

    const parser = this.DateTimeParser;
    if (isSupportedDateTimeParser(parser)) {
      updateCalendarFormats(parser, defaultLanguage, getCalendarFormats(parser, defaultLanguage));
    }
  }
}
