/** The browser named by `CHROMIUM`, else the first one on the path. */
export function findChromium(): string | undefined;
/** Where it is installed. It has no camera, microphone or notifications. */
export function findWindowless(): string | undefined;
export const LEAN_CHROMIUM: string;
export const NO_GRAPHICS_CARD: string[];
