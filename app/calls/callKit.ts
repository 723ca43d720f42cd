import * as parts from './parts';

export type CallKit = typeof parts;

interface Arrival {
  /** Absent until it has come, and with it every call. */
  parts?: CallKit;
  load: () => Promise<CallKit>;
  /** Before anybody else has it. Once, while the app loads. */
  prepare: (how: (kit: CallKit) => void) => void;
}

/** The call kit with the app's own views of a call. A ring may wake a closed phone, which has it at once. */
export const callKit: Arrival = {
  parts,
  load: async () => parts,
  prepare: (how) => how(parts),
};
