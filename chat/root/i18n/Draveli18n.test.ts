import type { I18nOptions } from './BaseI18n';
import { Draveli18n } from './Draveli18n';
import { defaultDateTimeParser, englishCalendarFormats, getCalendarFormats } from './dateTimeParser';
import { asDynamicKey } from './translator';

const translatorOf = (options?: I18nOptions) => new Draveli18n(options).state.getLatestValue().t;
const photos = (count: number) => ({
  count,
  defaultValue_one: '{{count}} Photo',
  defaultValue_other: '{{count}} Photos',
});

describe('t', () => {
  const t = translatorOf();

  test.each([
    [t('a.label', 'Hello'), 'Hello'],
    [t('a.label', 'Another default'), 'Another default'],
    [t('a.label', '{{name}} and {{ other }}', { name: 'Ann', other: 'Bo' }), 'Ann and Bo'],
    [t('photos.label', photos(1)), '1 Photo'],
    [t('photos.label', photos(0)), '0 Photos'],
    [t('common.close.accessibilityLabel', 'The table wins'), 'Close'],
    [t('channelPreview.unreadCount.accessibilityLabel', { count: 3 }), '3 unread'],
    [t('message.reactionList.total.accessibilityLabel', { count: 1 }), '1 reaction'],
    [t('message.reactionList.total.accessibilityLabel', { count: 2 }), '2 reactions'],
    [t(asDynamicKey('api:no.such.key')), 'api:no.such.key'],
    [t('duration.messageReminder', { milliseconds: 7_200_000 }), 'in 2 hours'],
    [t('duration.messageReminder', { milliseconds: -300_000 }), '5 minutes ago'],
    [t('duration.messageReminder', { milliseconds: 0 }), 'now'],
  ])('gives %j', (text, expected) => expect(text).toBe(expected));

  test.each(["O'Neil <3 & co", '{{other}}', '$t(duration.now)', '$& $1'])(
    'leaves the name %s as written',
    (name) => {
      expect(t('a.label', '{{other}}: {{name}}', { name, other: 'From' })).toBe(`From: ${name}`);
    },
  );
});

test("a language's name is known, and an app's own text wins", async () => {
  const i18n = new Draveli18n({ runtimeDefaults: { 'language.fr': 'Français' } });
  await i18n.init();
  const { t } = i18n.state.getLatestValue();
  expect(['de', 'fr'].map((code) => t(asDynamicKey(`language.${code}`)))).toEqual(['German', 'Français']);
});

test('another language has its own texts and plural rules, and falls back to English', () => {
  const t = translatorOf({
    language: 'pl',
    runtimeDefaults: { 'duration.now': 'right now' },
    translations: { 'photos.label_few': '{{count}} zdjęcia', 'photos.label_many': '{{count}} zdjęć' },
  });

  expect([t('photos.label', photos(3)), t('photos.label', photos(5))]).toEqual(['3 zdjęcia', '5 zdjęć']);
  expect([t('duration.now'), t('common.close.accessibilityLabel')]).toEqual(['right now', 'Close']);
  expect([1, 3, 5].map((count) => t('videos.label', photos(count)))).toEqual([
    '1 Photo',
    '3 Photos',
    '5 Photos',
  ]);
});

test('calendar formats that the parser already holds win over the built-in ones', () => {
  onTestFinished(() => void defaultDateTimeParser.updateLocale('en', { calendar: englishCalendarFormats }));
  defaultDateTimeParser.updateLocale('en', { calendar: { sameDay: 'LT', lastDay: () => 'no text' } });

  const { tDateTimeParser } = new Draveli18n().state.getLatestValue();

  expect(getCalendarFormats(defaultDateTimeParser, 'en')).toEqual({
    ...englishCalendarFormats,
    sameDay: 'LT',
  });
  expect(tDateTimeParser(new Date(2026, 2, 17, 9)).calendar(new Date(2026, 2, 18))).toBe('Yesterday');
});
