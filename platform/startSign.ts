/** The system takes its own away. */
export const followStartSign = (): (() => void) => () => {};
