import { expect, onTestFinished } from 'vitest';
import type { TestPerson } from '../../server/testing';
import {
  countVoices,
  isPictureMoving,
  openDevices,
  openDevicesCheaply,
  playingTones,
  READY_TO_CALL,
  tileOf,
} from './callProbes';
import { makeChat } from './familyChat';
import type { Person, PersonOptions } from './Person';
import type { Member, Vinto } from './Vinto';

/** Chromium's arguments for a camera that leaves some of the processor to the other tests. */
export const SLOW_CAMERA = ['--use-fake-device-for-media-stream=fps=5'];

const SLOWLY = { timeout: 30_000 };

export const overlayOf = ({ page }: Person) => page.getByTestId('call-overlay');

async function signInWatched(vinto: Vinto, account: TestPerson, options?: PersonOptions) {
  const member = await vinto.signIn(account, { ...READY_TO_CALL, ...options });
  // Between networks the picture keeps its real size.
  if (!options?.abroad) await member.page.evaluate(openDevicesCheaply);
  return member;
}

export const sendHome = async (people: readonly Person[]) =>
  void (await Promise.all(people.map((person) => person.close())));

/** Someone on their home page, whose browser is watched and may use its made-up microphone and camera. */
export async function signInToCall(vinto: Vinto, account: TestPerson) {
  const member = await signInWatched(vinto, account);
  onTestFinished(() => member.close());
  return member;
}

/** New people, with a chat of them all, which the first has open. They stay until they are sent home. */
export async function gather<const Names extends readonly [string, ...string[]]>(
  vinto: Vinto,
  names: Names,
  optionsOf: Record<string, PersonOptions> = {},
) {
  const accounts = await Promise.all(names.map((name) => vinto.server.admit(name)));
  await makeChat(vinto, 'Family', accounts);
  const members = await Promise.all(
    accounts.map((account) => signInWatched(vinto, account, optionsOf[account.name])),
  );
  await members[0]!.openChat('Family');
  return members as { [Index in keyof Names]: Member };
}

/** The same, for the calling test alone. */
export const callers: typeof gather = async (...given) => {
  const members = await gather(...given);
  onTestFinished(() => sendHome(members));
  return members;
};

/** The caller, who has a chat open, rings the others, and they accept. */
export async function connect(kind: 'Voice call' | 'Video call', caller: Person, ...others: Person[]) {
  await caller.press(kind);
  for (const other of others) await other.press('Accept call');
  await caller.sees(caller.page.getByTestId('hang-up-call'));
}

export const seesMoving = ({ name, page }: Person, other: Pick<Member, 'account' | 'name'>) =>
  expect
    .poll(() => page.evaluate(isPictureMoving, tileOf(other.account.id)), {
      ...SLOWLY,
      message: `${name} sees ${other.name}`,
    })
    .toBe(true);

export const hearsVoices = ({ name, page }: Person, count: number) =>
  expect
    .poll(() => page.evaluate(countVoices), { ...SLOWLY, message: `voices that ${name} hears` })
    .toBe(count);

export const hearsTones = ({ name, page }: Person, ...tones: string[]) =>
  expect.poll(() => page.evaluate(playingTones), { message: `tones that ${name} hears` }).toEqual(tones);

export const holdsOpen = ({ name, page }: Person, ...kinds: ('audio' | 'video')[]) =>
  expect.poll(() => page.evaluate(openDevices), { message: `devices that ${name} holds` }).toEqual(kinds);

/** Neither locked out nor overheard: no overlay, no open device, no tone. */
export async function isFree(person: Person) {
  await overlayOf(person).waitFor({ state: 'detached', timeout: 60_000 });
  await holdsOpen(person);
  await hearsTones(person);
}
