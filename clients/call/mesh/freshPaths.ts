const MARGIN = 200;

/**
 * Lowers the priorities of paths as they are told to the other phone, less with each round. A browser tries no new path
 * that seems worse than the one it has, for three seconds after that is dead. And it counts those worse by one that were
 * found after the first round. The paths of one round differ by at least 256.
 */
export const preferredToEarlier = (text: string, round: number): string =>
  text.replace(
    /(candidate:\S+ \d+ \w+ )(\d+)/g,
    (_, start: string, priority: string) => start + (Number(priority) - Math.max(0, MARGIN - 2 * round)),
  );
