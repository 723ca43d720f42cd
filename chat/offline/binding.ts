import type { SqliteBinding } from '../../platform';

export const BINDING_PACKAGE = 'expo-sqlite';

type Load = () => SqliteBinding | undefined;

let load: Load | undefined;
let loaded: { binding?: SqliteBinding } | undefined;

export function setBindingLoader(loader: Load | undefined) {
  load = loader;
  loaded = undefined;
}

/** False in a browser, where installing the package does not help. */
export const canHaveBinding = () => load !== undefined;

/** Loaded once, when it is first needed. A module that is missing leaves it absent; a broken one is a failure. */
export function getBinding(): SqliteBinding | undefined {
  try {
    loaded ??= { binding: load?.() };
  } catch (error) {
    if (String(error).includes('Failed to install')) throw error;
    loaded = {};
  }
  return loaded.binding;
}
