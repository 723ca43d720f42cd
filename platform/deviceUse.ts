/** A phone that is left alone goes dark, and its app leaves the front. */
export const deviceUse = {
  isLeftAlone: () => false,
  onReturn:
    (_listener: () => void): (() => void) =>
    () => {},
};
