import { EventEmitter } from 'node:events';
import type { CallRecord, RingState } from '../../clients/protocol';

export interface Ring {
  /** Whose phones ring. */
  userId: string;
  call: CallRecord;
}

/**
 * Tells when a person's ring starts and stops, once that is stored, and whether or not a phone of theirs is
 * connected. Nothing is told of a ring across a block. A ring that outlasts a restart only stops.
 */
export class Rings extends EventEmitter<{
  started: [ring: Ring];
  stopped: [ring: Ring & { outcome: Exclude<RingState, 'ringing'> }];
}> {}
