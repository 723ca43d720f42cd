/*
 * Sets up what the call measurements share: a running server, members who are signed in and have
 * one chat open, and a call between them. withServer lends its server to one measurement and
 * closes it afterwards. Within that, gather makes the members, call connects them, and linksOf
 * reads their connections while the call goes on.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { READY_TO_CALL, readLinks, tileOf } from '../../e2e/harness/callProbes';
import { makeChat } from '../../e2e/harness/familyChat';
import type { PersonOptions } from '../../e2e/harness/Person';
import { type Member, Vinto } from '../../e2e/harness/Vinto';
import { installProbes, repeat, watch } from '../app/page';
import { watchFirstPicture, watchPress } from '../app/probes';
import { busyCamera } from './busyCamera';

/**
 * One list for each member, in the order given.
 */
export const linksOf = (members: Member[]) =>
  Promise.all(members.map(({ page }) => page.evaluate(readLinks)));

export async function withServer<Result>(
  env: Record<string, string>,
  measure: (vinto: Vinto) => Promise<Result>,
) {
  const vinto = new Vinto();
  try {
    await vinto.start({ childProcess: true, env }, [busyCamera()]);
    // Without this await the server would close while the measuring still goes on.
    return await measure(vinto);
  } finally {
    await vinto.close();
  }
}

export async function gather(vinto: Vinto, options: PersonOptions[]) {
  const accounts = await repeat(options.length, (at) => vinto.server.admit(`Person ${at + 1}`));
  await makeChat(vinto, 'Family', accounts);
  return repeat(accounts.length, async (at) => {
    // A member's own options come last and so win over the common ones.
    const member = await vinto.signIn(accounts[at]!, { ...READY_TO_CALL, ...options[at] });
    await installProbes(member.page.context());
    // Keep the order: the probes go in before the reload, and the chat is opened on the reloaded
    // page.
    await member.page.reload();
    await member.openChat('Family');
    return member;
  });
}

/** They accept one after the other. Gives the time from the last one's press to the caller's picture on that screen. */
export async function call([caller, ...others]: Member[]) {
  await caller!.press('Video call');
  const times = await repeat(others.length, async (at) => {
    const other = others[at]!;
    await other.sees(other.page.getByLabel('Accept call'));
    await sleep(1000);
    // Both watches must stand before the press that they time.
    const pressed = await watch(other.page, watchPress);
    const shown = await watch(other.page, watchFirstPicture, `${tileOf(caller!.account.id)} video`);
    await other.press('Accept call');
    return (await shown()) - (await pressed());
  });
  // The last to accept joins when the others are already in. A caller alone would give undefined.
  return times.at(-1)!;
}
