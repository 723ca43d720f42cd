import type { Context } from '../context';
import type { Journal } from './Journal';
import type { Hub } from './live/Hub';

export interface Service extends Context {
  journal: Journal;
  hub: Hub;
}
