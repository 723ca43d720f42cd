import { msToNs } from '../../../clients/chat';
import { Draveli18n } from './Draveli18n';
import { formatDuration, getCalendarDateStringForA11y, getDateString } from './dates';
import { defaultDateTimeParser, writeDatesAsIn } from './dateTimeParser';

// This machine may have another language.
writeDatesAsIn('en-US');

const translators = new Draveli18n().state.getLatestValue();
const march = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute);

beforeEach(() => void vi.useFakeTimers({ now: march(18, 0, 30) }));
afterEach(() => void vi.useRealTimers());

test.each([
  ['ChannelPreviewStatus', march(18, 0, 5), '12:05 AM'],
  ['ChannelPreviewStatus', march(17, 23, 59), 'Yesterday'],
  ['ChannelPreviewStatus', march(12, 8), 'Thursday'],
  ['ChannelPreviewStatus', march(11, 23), '03/11/2026'],
  ['InlineDateSeparator', march(18, 0), 'Today'],
  ['InlineDateSeparator', march(17, 0), 'Yesterday'],
  ['StickyHeader', march(16, 12), 'March 16'],
  ['MessageTimestamp', march(2, 15, 7), '3:07 PM'],
  ['MessageSystem', march(2, 15, 7), 'Mar 2, 2026 3:07 PM'],
])('timestamp.%s writes %s as %j, from a date and from a service time', (place, date, expected) => {
  for (const messageCreatedAt of [date, msToNs(date.getTime())]) {
    expect(
      getDateString({ ...translators, messageCreatedAt, timestampTranslationKey: `timestamp.${place}` }),
    ).toBe(expected);
  }
});

test.each([
  ['de-DE', '05:07', '02.03.2026'],
  ['en-GB', '05:07', '02/03/2026'],
  ['en-US', '5:07 AM', '03/02/2026'],
  ['hu-HU', '05:07', '2026. 03. 02.'],
  ['zh-TW', '5:07 AM', '2026/03/02'],
  ['ar-EG', '5:07 AM', '02/03/2026'],
  ['ja-JP-u-ca-japanese', '05:07', '2026/03/02'],
])('a phone in %s writes its own times and dates', (language, time, date) => {
  onTestFinished(() => writeDatesAsIn('en-US'));
  writeDatesAsIn(language);
  expect(defaultDateTimeParser(march(2, 5, 7)).format('LT|L')).toBe(`${time}|${date}`);
});

test.each([undefined, Number.NaN])('%s is no date', (messageCreatedAt) => {
  const timestampTranslationKey = 'timestamp.MessageTimestamp';
  expect(getDateString({ ...translators, messageCreatedAt, timestampTranslationKey })).toBeUndefined();
});

test.each([
  [march(18, 0, 5), undefined, 'Today'],
  [march(18, 0, 5), { sameDay: 'LT' }, '12:05 AM'],
  [march(17, 9), { sameDay: 'LT' }, 'Yesterday'],
  [march(1, 9), undefined, '03/01/2026'],
])(
  '%s with %j is spoken as %j, also in a language that the parser lacks',
  (messageCreatedAt, calendarFormatOverrides, expected) => {
    expect(
      getCalendarDateStringForA11y({
        ...translators,
        calendarFormatOverrides,
        messageCreatedAt,
        userLanguage: 'xx',
      }),
    ).toBe(expected);
  },
);

test.each([
  [75.9, 'm:ss', '1:15'],
  [3675, 'm:ss', '61:15'],
  [3675, 'HH:mm:ss', '01:01:15'],
  [Number.NaN, 'mm:ss', '00:00'],
] as const)('%d seconds as %s are %j', (seconds, pattern, expected) => {
  expect(formatDuration(seconds, pattern)).toBe(expected);
});
