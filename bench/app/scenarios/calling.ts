/*
 * Signs in a family of three, puts them through repeated video calls, and measures how long
 * ringing and the first pictures take, then how often a call tile is redrawn. Each watch is
 * started before the press that it concerns and read afterwards, because a probe sees nothing that
 * happened before it began. The time probes answer on the machine's clock, so a time from one
 * member's page can be subtracted from another's. The timed calls end with a hang-up and a wait,
 * while the call for the redraws comes last and stays open.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { READY_TO_CALL, tileOf } from '../../../e2e/harness/callProbes';
import type { Member } from '../../../e2e/harness/Vinto';
import { groupName } from '../../../scripts/seed/content';
import type { Stage } from '../families';
import { byTestId, installProbes, repeat, watch } from '../page';
import { watchFirstPicture, watchPress, watchRedraws, watchShowing } from '../probes';
import { type Figure, tries } from '../table';

const CALLS = 5;
/** As long as somebody takes to answer, and for a call to come to rest. */
const PAUSE_MS = 1500;

async function signInAll({ people, reader, vinto }: Stage) {
  await reader.close();
  const members = await repeat(people.length, (at) => vinto.signIn(people[at]!, READY_TO_CALL));
  for (const member of members) {
    // Init scripts run only in pages that load later, so the page that is already open needs the
    // reload below before it has `probes`.
    await installProbes(member.page.context());
    await member.page.reload();
    await member.openChat(groupName(0));
  }
  return members as [Member, Member, Member];
}

/**
 * The first member is the one in the picture, the second the one who looks: the watch runs on the
 * second one's page.
 */
const watchPictureOf = (shown: Member, { page }: Member) =>
  watch(page, watchFirstPicture, `${tileOf(shown.account.id)} video`);

async function timeCall(ann: Member, ben: Member, cleo: Member) {
  const [pressed, rang] = [
    await watch(ann.page, watchPress),
    await watch(ben.page, watchShowing, '[aria-label="Accept call"]'),
  ];
  await ann.press('Video call');
  const ring = (await rang()) - (await pressed());
  // Only Cleo declines, so Ben's ring remains to be accepted in the second half.
  await cleo.press('Decline call');
  await sleep(PAUSE_MS);

  const accepted = await watch(ben.page, watchPress);
  const pictures = [await watchPictureOf(ann, ben), await watchPictureOf(ben, ann)];
  await ben.press('Accept call');
  // The slower side decides: pictures 700 ms and 900 ms after the press on "accept" give 900.
  const picture = Math.max(...(await Promise.all(pictures.map((shown) => shown())))) - (await accepted());
  await ann.press('Hang up');
  // The next round waits for this overlay, so it has to be gone from Ben's page first.
  await ben.seesNo(ben.page.locator(byTestId('call-overlay')));
  return { picture, ring };
}

/** On Ann's screen, while Ben is silent and Cleo switches her devices. */
async function countRedraws(ann: Member, ben: Member, cleo: Member) {
  await ann.press('Video call');
  for (const other of [ben, cleo]) {
    const shown = await watchPictureOf(other, ann);
    await other.press('Accept call');
    await shown();
  }
  await ben.press('Turn microphone off');
  // Lets the redraws from joining and from Ben's own switch pass before the counting starts.
  await sleep(3 * PAUSE_MS);
  const ofBen = await watch(ann.page, watchRedraws, tileOf(ben.account.id));
  const ofCleo = await watch(ann.page, watchRedraws, tileOf(cleo.account.id));
  // The four switches leave Cleo as she began, and each gets its pause, so that its redraws fall
  // within the watch.
  for (const change of ['camera off', 'camera on', 'microphone off', 'microphone on']) {
    await cleo.press(`Turn ${change}`);
    await sleep(PAUSE_MS);
  }
  return { own: await ofCleo(), other: await ofBen() };
}

export async function calling(stage: Stage): Promise<Figure[]> {
  const family = await signInAll(stage);
  const calls = await repeat(CALLS, () => timeCall(...family));
  const redraws = await countRedraws(...family);
  return [
    ...tries(
      'from the press to the ring on the other side',
      calls.map(({ ring }) => ring),
      300,
    ),
    ...tries(
      'from "accept" to the first picture on both',
      calls.map(({ picture }) => picture),
      1000,
    ),
    { name: 'redraws of the tile of someone who switches four times', value: redraws.own },
    { name: 'redraws of the tile beside it', value: redraws.other, aim: 0 },
  ];
}
