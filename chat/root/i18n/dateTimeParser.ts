import dayjs from 'dayjs';
import calendar from 'dayjs/plugin/calendar';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import relativeTime from 'dayjs/plugin/relativeTime';
import updateLocale from 'dayjs/plugin/updateLocale';

for (const plugin of [calendar, localizedFormat, relativeTime, updateLocale]) dayjs.extend(plugin);

export const englishCalendarFormats = {
  lastDay: '[Yesterday]',
  lastWeek: 'dddd',
  nextDay: '[Tomorrow]',
  nextWeek: 'dddd [at] LT',
  sameDay: '[Today]',
  sameElse: 'L',
};

export type CalendarFormats = typeof englishCalendarFormats;

export const CALENDAR_KEYS = Object.keys(englishCalendarFormats) as (keyof CalendarFormats)[];

export interface ParsedDate {
  calendar(reference?: Date, formats?: CalendarFormats): string;
  format(pattern: string): string;
  from(reference: Date): string;
  locale(language: string): ParsedDate;
}

export type DateTimeParser = (date?: Date) => ParsedDate;

export const defaultDateTimeParser = dayjs;

export const isSupportedDateTimeParser = (parser: DateTimeParser): parser is typeof dayjs =>
  'Ls' in parser && 'updateLocale' in parser;

/** The calendar formats that `parser` holds for a language, the English ones filling the gaps. */
export function getCalendarFormats(parser: typeof dayjs, language: string): CalendarFormats {
  const locale = parser.Ls[language] as { calendar?: Record<string, unknown> } | undefined;
  const formats = { ...englishCalendarFormats };
  for (const key of CALENDAR_KEYS) {
    const held = locale?.calendar?.[key];
    if (typeof held === 'string') formats[key] = held;
  }
  return formats;
}

export function updateCalendarFormats(parser: typeof dayjs, language: string, formats: CalendarFormats) {
  parser.updateLocale(language, { calendar: formats });
}
