const UNITS = ['', 'k', 'M', 'B'];

/** "950", "1.2k", "12k". Rounds down, so that it never claims more than there are. */
export function humanize(count: number): string {
  const step = Math.min(Math.floor(Math.log10(Math.max(count, 1)) / 3), UNITS.length - 1);
  const tenths = Math.floor((count * 10) / 1000 ** step);
  return `${tenths < 100 ? tenths / 10 : Math.floor(tenths / 10)}${UNITS[step]}`;
}
