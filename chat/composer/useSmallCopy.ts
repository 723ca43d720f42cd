/** The address under which a local photo is cheap to draw in a small square. A phone scales while it decodes. */
export const useSmallCopy = (uri: string | undefined, _side: number): string | undefined => uri;
