const meanOf = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;

export const divMod = (dividend: number, divisor: number): [quotient: number, remainder: number] => [
  Math.floor(dividend / divisor),
  dividend % divisor,
];

/**
 * Keeps both ends, and from each bucket between them the value that spans the largest triangle with the one kept
 * before it and the mean of the next bucket. Peaks and pauses survive that, which a mean would level out.
 */
export function downSample(data: number[], length: number): number[] {
  if (data.length <= length || length === 0) return data;
  if (length === 1) return [meanOf(data)];

  const edge = (bucket: number) => Math.floor((bucket * (data.length - 2)) / (length - 2)) + 1;
  const kept = data.slice(0, 1);
  for (let bucket = 1; bucket <= length - 2; bucket++) {
    const candidates = data.slice(edge(bucket - 1), edge(bucket));
    const before = kept.at(-1) ?? 0;
    const rise = meanOf(data.slice(edge(bucket), edge(bucket + 1))) - before;
    let best = { area: -1, value: before };
    for (const [index, value] of candidates.entries()) {
      const area = Math.abs((index + 1) * rise - (candidates.length + 1) * (value - before)) / 2;
      if (area > best.area) best = { area, value };
    }
    kept.push(best.value);
  }
  return [...kept, ...data.slice(-1)];
}

/** Repeats each value; the first ones once more where the length does not divide. */
export function upSample(data: number[], length: number): number[] {
  if (!data.length) console.warn('Cannot extend empty array of amplitudes.');
  if (data.length > length)
    console.warn('Requested to extend the waveformData that is longer than the target list size');
  if (!data.length || data.length >= length) return data;

  const [times, extra] = divMod(length, data.length);
  return data.flatMap((value, index) => Array<number>(index < extra ? times + 1 : times).fill(value));
}

/** Fits amplitudes to a length. A list of that length is given back as it is. */
export function resampleWaveformData(data: number[], length: number): number[] {
  if (data.length === length) return data;
  return data.length > length ? downSample(data, length) : upSample(data, length);
}
