/** The browser named by `CHROMIUM`, else the first one on the path. */
export function findChromium(): string | undefined;
export const LEAN_CHROMIUM: string;
export const NO_GRAPHICS_CARD: string[];
