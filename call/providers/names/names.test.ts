import { generateCallTitle, generateParticipantTitle, getInitialsOfName } from './names';

test.each([
  ['', 3, ''],
  ['A', 3, 'A'],
  ['AB', 3, 'A and B'],
  ['ABC', 3, 'A, B, and C'],
  ['ABCD', 3, 'A, B, and C'],
  ['AB', 2, 'A, and B'],
  ['AB', 1, 'A'],
])('the title of the names %s, at most %i, is "%s"', (letters, max, title) => {
  expect(generateCallTitle([...letters], max)).toBe(title);
});

test.each([
  ['Fifteen letters', 'Fifteen letters'],
  ['Sixteen letters!', 'Sixteen letters...'],
  ['Fourteen signs🌻', 'Fourteen signs...'],
  ['The family 👨‍👩‍👧', 'The family ...'],
  ['Oma in Wien 🇦🇹', 'Oma in Wien ...'],
])('"%s" is shortened to "%s"', (name, title) => {
  expect(generateParticipantTitle(name)).toBe(title);
});

test.each([
  ['red', 'R'],
  ['Red Big Fox', 'RF'],
  [' Red Fox', 'F'],
  ['Red ', 'R'],
  ['', ''],
  ['👵🏽 Oma', '👵🏽O'],
  ['e\u0301mile 🇫🇷', 'E\u0301🇫🇷'],
])('the initials of "%s" are "%s"', (name, initials) => {
  expect(getInitialsOfName(name)).toBe(initials);
});
