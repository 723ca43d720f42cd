/** Gives its undo. On the phone a press belongs to what it began on. */
export const clickWhereTouched = (_list: HTMLElement) => () => {};
