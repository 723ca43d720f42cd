/*
 * Adds the messaging parts to the shared context, so functions take one argument.
 */
import type { Context } from '../context';
import type { Journal } from './Journal';
import type { Hub } from './live/Hub';
import type { MessageIndex } from './search/MessageIndex';

export interface Service extends Context {
  journal: Journal;
  hub: Hub;
  index: MessageIndex;
}
