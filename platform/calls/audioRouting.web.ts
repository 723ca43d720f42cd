import type { AudioRouting } from './types';

/** A browser plays on the output that the system has chosen. */
export const audioRouting: AudioRouting | undefined = undefined;
