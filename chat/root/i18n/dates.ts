import { nsToDate, type TimestampNS } from '../../../clients/chat';
import { defaultLanguage } from './BaseI18n';
import {
  CALENDAR_KEYS,
  type CalendarFormats,
  type DateTimeParser,
  defaultDateTimeParser,
  getCalendarFormats,
} from './dateTimeParser';
import { asDynamicKey, type Translator } from './translator';

type Moment = Date | TimestampNS;

export function convertTimestampToDate(time: TimestampNS): Date;
export function convertTimestampToDate(time?: TimestampNS | null): Date | undefined;
export function convertTimestampToDate(time?: TimestampNS | null) {
  return typeof time === 'number' ? nsToDate(time) : undefined;
}

function toValidDate(moment?: Moment | null) {
  const date = moment instanceof Date ? moment : convertTimestampToDate(moment);
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}

const calendars = new Map<string, CalendarFormats>();

/** Reads a text such as "sameDay=LT|lastDay=[Yesterday]|L", whose last entry holds for the days not named. */
function parseCalendar(text: string): CalendarFormats {
  const known = calendars.get(text);
  if (known) return known;
  const entries = text.split('|');
  const otherwise = entries.pop();
  const patternOf = (key: string) =>
    entries.find((entry) => entry.startsWith(`${key}=`))?.slice(key.length + 1) ?? otherwise;
  const formats = Object.fromEntries(CALENDAR_KEYS.map((key) => [key, patternOf(key)])) as CalendarFormats;
  calendars.set(text, formats);
  return formats;
}

/** The date in the format that the text of `timestampTranslationKey` holds; nothing without a date. */
export function getDateString({
  messageCreatedAt,
  t,
  tDateTimeParser,
  timestampTranslationKey,
}: {
  messageCreatedAt?: Moment | null;
  t: Translator;
  tDateTimeParser: DateTimeParser;
  timestampTranslationKey: string;
}): string | undefined {
  const date = toValidDate(messageCreatedAt);
  if (!date) return undefined;
  const format = t(asDynamicKey(timestampTranslationKey));
  const parsed = tDateTimeParser(date);
  return format.includes('|') ? parsed.calendar(undefined, parseCalendar(format)) : parsed.format(format);
}

/** The date as a screen reader says it: "Today", "Yesterday", a weekday or the short date; empty without a date. */
export function getCalendarDateStringForA11y({
  calendarFormatOverrides,
  messageCreatedAt,
  tDateTimeParser,
  userLanguage = defaultLanguage,
}: {
  calendarFormatOverrides?: Partial<CalendarFormats>;
  messageCreatedAt?: Moment | null;
  tDateTimeParser: DateTimeParser;
  userLanguage?: string;
}): string {
  const date = toValidDate(messageCreatedAt);
  if (!date) return '';
  const formats = { ...getCalendarFormats(defaultDateTimeParser, userLanguage), ...calendarFormatOverrides };
  return tDateTimeParser(date).locale(userLanguage).calendar(undefined, formats);
}

/** The first unit of the pattern does not wrap: 3675 seconds as "m:ss" are "61:15". Fractions are dropped. */
export function formatDuration(seconds: number, pattern: 'm:ss' | 'mm:ss' | 'HH:mm:ss'): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const minutes = Math.floor(whole / 60);
  const units = pattern.split(':');
  const values =
    units.length === 3 ? [Math.floor(minutes / 60), minutes % 60, whole % 60] : [minutes, whole % 60];
  return units.map((unit, index) => String(values[index]).padStart(unit.length, '0')).join(':');
}
