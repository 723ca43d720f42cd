/*
 * Walks the table depth first, with two inner functions calling each other until a value that is
 * no reference ends the chain. Finished tokens are kept for the rest of the call, and those still
 * being worked on are remembered to catch cycles.
 */
import { isPlainRecord } from '../../common';

/** A copy of the table in which every "$name" has become the value of the token that it names. */
export function resolveTokensTopologically<Table extends Record<string, unknown>>(table: Table): Table {
  const resolved = new Map<string, unknown>();
  const inProgress = new Set<string>();

  function lookUp(reference: string) {
    const key = reference.slice(1);
    // Asks whether the key is there instead of testing the value, as a token may well resolve to
    // 0.
    if (resolved.has(key)) return resolved.get(key);
    if (inProgress.has(key))
      throw new Error(`Cycle detected while topo-evaluating "${reference}" (at "${key}")`);
    // References name top-level keys alone, even when they stand inside a nested record or list.
    if (table[key] === undefined) throw new Error(`Unresolved reference: "${reference}" (missing "${key}")`);
    inProgress.add(key);
    resolved.set(key, resolve(table[key]));
    inProgress.delete(key);
    return resolved.get(key);
  }

  function resolve(value: unknown): unknown {
    if (typeof value === 'string' && value.startsWith('$')) return lookUp(value);
    if (Array.isArray(value)) return value.map(resolve);
    if (!isPlainRecord(value)) return value;
    return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, resolve(entry)]));
  }

  return resolve(table) as Table;
}
