import { translations } from './translations';
import { createTranslator } from './translator';

test.each([
  ['{{ userName }} is sharing their screen', { userName: 'Kit' }, 'Kit is sharing their screen'],
  [
    '{{ userName }} is sharing their screen',
    { userName: '$& {{userName}}' },
    '$& {{userName}} is sharing their screen',
  ],
  ['Unknown: {{count}}.', { count: 0 }, 'Unknown: 0.'],
  ['constructor', {}, 'constructor'],
])('%s with %o reads "%s"', (key, parameters, expected) => {
  expect(createTranslator(translations)(key, parameters)).toBe(expected);
});

test('a text comes from the nearest language that has it', () => {
  const t = createTranslator(
    {
      en: { Join: 'Come in', Live: 'On air' },
      de: { Join: 'Beitreten', You: 'Du' },
      'de-AT': { You: 'Sie' },
    },
    'de-AT',
  );
  expect(['You', 'Join', 'Live', 'Invite'].map((key) => t(key))).toEqual([
    'Sie',
    'Beitreten',
    'On air',
    'Invite',
  ]);
});
