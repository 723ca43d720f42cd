/** A higher level draws above a lower one, among siblings. */
export const Z_INDEX = { IN_BACK: 0, IN_MIDDLE: 1, IN_FRONT: 2 } as const;
