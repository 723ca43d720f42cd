import { reuse } from '../../shared';
import type { StateStore } from './StateStore';

/** Writes the patch unless each of its fields is the identical one already. */
export function publish<T extends object>(store: StateStore<T>, patch: Partial<T>): void {
  const held = store.getLatestValue();
  const keys = Object.keys(patch) as (keyof T)[];
  if (keys.some((key) => held[key] !== patch[key])) store.partialNext(patch);
}

/** Publishes freshly built fields, keeping the identity of whatever did not change. */
export function publishContent<T extends object>(store: StateStore<T>, patch: Partial<T>): void {
  const held = store.getLatestValue();
  const keys = Object.keys(patch) as (keyof T)[];
  publish(store, Object.fromEntries(keys.map((key) => [key, reuse(held[key], patch[key])])) as Partial<T>);
}
