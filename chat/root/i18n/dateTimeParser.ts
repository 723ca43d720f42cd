import dayjs from 'dayjs';
import calendar from 'dayjs/plugin/calendar';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import relativeTime from 'dayjs/plugin/relativeTime';
import updateLocale from 'dayjs/plugin/updateLocale';

for (const plugin of [calendar, localizedFormat, relativeTime, updateLocale]) dayjs.extend(plugin);

type Parts = Intl.DateTimeFormatOptions;

const PATTERNS: Partial<Record<string, string>> = {
  day: 'DD',
  // Its years would be another calendar's.
  era: '',
  hour: 'HH',
  minute: 'mm',
  month: 'MM',
  second: 'ss',
  year: 'YYYY',
  // So a phone calls the year where it has other digits.
  yearName: 'YYYY',
};
/** They would turn a date round that stands among English words. */
const DIRECTION_MARKS = /[\u061c\u200e\u200f]/g;

const sampleOf = (parts: Parts, language?: string) =>
  new Intl.DateTimeFormat(language, parts).formatToParts(new Date());

/** The parser's pattern for how a language, or else this device, writes these parts of a date. */
function patternFor(parts: Parts, language?: string): string {
  const patterns = sampleOf(parts, language).map(({ type, value }) => {
    const text = value.replace(DIRECTION_MARKS, '').replace(/\s/g, ' ');
    return PATTERNS[type] ?? (text && `[${text}]`);
  });
  return patterns.join('');
}

/**
 * Writes times and short dates as a language does, or else this device. The words are English everywhere, but 8 January
 * must not read as 1 August, nor the evening as the morning.
 */
export function writeDatesAsIn(language?: string) {
  // "AM" is a word as well, and stands where English has it.
  const hasHalves = sampleOf({ hour: 'numeric' }, language).some(({ type }) => type === 'dayPeriod');
  const time = hasHalves ? 'h:mm A' : patternFor({ hour: 'numeric', minute: '2-digit' }, language);
  const formats = {
    L: patternFor({ day: '2-digit', month: '2-digit', year: 'numeric' }, language),
    LL: 'MMMM D, YYYY',
    LLL: `MMMM D, YYYY ${time}`,
    LLLL: `dddd, MMMM D, YYYY ${time}`,
    LT: time,
    LTS: time.replace('mm', 'mm:ss'),
  };
  dayjs.updateLocale('en', { formats });
}

try {
  writeDatesAsIn();
} catch {
  // The parser's own forms stay. This runs while the app loads, and a date must not keep it from starting.
}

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
