import { latePart } from '../latePart';
import type { CallKit, callKit as phoneCallKit } from './callKit';

let setUp: ((kit: CallKit) => void) | undefined;
let loading: Promise<CallKit> | undefined;

async function load() {
  const parts = await latePart(() => import('./parts'));
  setUp?.(parts);
  callKit.parts = parts;
  return parts;
}

/** Fetched apart from the app, which is there sooner without it. */
export const callKit: typeof phoneCallKit = {
  load: () => (loading ??= load()),
  prepare(how) {
    setUp = how;
  },
};
