/** The address under which a local photo is cheap to draw in a tile. A phone scales while it decodes. */
export const useSmallCopy = (uri: string | undefined): string | undefined => uri;
