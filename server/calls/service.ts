import type { Context } from '../context';
import type { Lines } from './Lines';

export interface Service extends Context {
  lines: Lines;
}
