/** Where the bounds cross, the upper one holds. */
export function clamp(value: number, lowerBound: number, upperBound: number): number {
  'worklet';
  return Math.min(upperBound, Math.max(lowerBound, value));
}
