import { percentile } from '../service/measure';

export interface Figure {
  name: string;
  value: number;
  unit?: string;
  /** The most that it may be. Without one the figure only informs. */
  aim?: number;
  /** The aim is the least that it may be instead. */
  moreIsBetter?: boolean;
  /** The same measurement on plain elements. */
  bare?: number;
}

export const median = (samples: number[]) => percentile(samples, 0.5);

/** The median and the 95th percentile. */
export function spread(
  name: string,
  samples: number[],
  aims: (number | undefined)[],
  bare?: number[],
): Figure[] {
  return [0.5, 0.95].map((share, at) => ({
    name: `${name}, ${share === 0.5 ? 'median' : '95th percentile'}`,
    value: percentile(samples, share),
    unit: 'ms',
    aim: aims[at],
    bare: bare && percentile(bare, share),
  }));
}

/** For what is tried a few times: the median is held against the aim, and the slowest is shown. */
export const tries = (name: string, samples: number[], aim: number): Figure[] => [
  { name: `${name}, median of ${samples.length}`, value: median(samples), unit: 'ms', aim },
  { name: '  the slowest', value: Math.max(...samples), unit: 'ms' },
];

/** Times count in whole milliseconds: three frames of a screen are 50.0 or 50.1 ms as the clock rounds. */
export const isMissed = ({ aim, moreIsBetter, unit, value }: Figure) =>
  aim !== undefined && !(moreIsBetter ? value >= aim : (unit === 'ms' ? Math.round(value) : value) <= aim);

const digits = (value?: number) => value?.toFixed(Number.isInteger(value) || value >= 100 ? 0 : 1) ?? '';

function printLine(name: string, value: string, unit: string, aim: string, bare: string, verdict = '') {
  const columns = [name.padEnd(66), value.padStart(7), unit.padEnd(4), aim.padStart(5), bare.padStart(6)];
  console.log(`${columns.join(' ')}  ${verdict}`.trimEnd());
}

export const printHeading = (title: string) => printLine(title, '', '', 'aim', 'bare');

export function printFigure(figure: Figure) {
  const { aim, bare, name, unit = '', value } = figure;
  const verdict = isMissed(figure) ? 'MISSED' : 'met';
  printLine(`  ${name}`, digits(value), unit, digits(aim), digits(bare), aim === undefined ? '' : verdict);
}
