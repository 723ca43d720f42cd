/*
 * Checks that a press taken before anyone follows is kept together with the member saved at that
 * moment, and leads to its chat only for that same member.
 */
import { onTestFinished } from 'vitest';
import { saved } from '../circle/circle';
import { followPressedChats, takePress } from './pressedChat';

const ANN = { id: 'ann', name: 'Ann', status: 'member', admin: false } as const;

test.each([
  ['leads to its chat once the screens are there', 'ann', ['family']],
  ['says nothing to who has come in place of a removed member', 'ann-anew', []],
])('a press that starts the app %s', async (_, userId, expected) => {
  await saved.setMe(ANN);
  await takePress('messaging:family');
  // The user's id was noted when the press was taken, so emptying the store afterwards changes
  // nothing.
  await saved.clear();
  const opened: string[] = [];
  onTestFinished(followPressedChats(userId, (id) => opened.push(id)));
  // It is taken once.
  onTestFinished(followPressedChats(userId, (id) => opened.push(id)));
  expect(opened).toEqual(expected);
});
