import type { exits as phoneExits } from './exits';

/** In a browser the runtime leaves a copy behind, and puts it in the wrong place when the layout changes with it. */
export const exits: typeof phoneExits = {};
