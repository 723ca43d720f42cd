import { type Context, createContext, useContext } from 'react';
import { DOCUMENTATION_ADDRESS } from '../constants';

/** Stands for "no provider above". It is recognised by identity: any other record, even an empty one, counts. */
export const DEFAULT_BASE_CONTEXT_VALUE = Object.freeze({});

/** Without a `fallback`, views outside every provider find `DEFAULT_BASE_CONTEXT_VALUE`. */
export function createScopedContext<Value>(
  name: string,
  fallback = DEFAULT_BASE_CONTEXT_VALUE as Value,
): Context<Value> {
  const context = createContext(fallback);
  context.displayName = name;
  return context;
}

/** Outside every provider it fails with `sentence`: the calling code is set up wrongly. */
export function requireProvided<Value>(value: Value, sentence: string): Value {
  if (value === DEFAULT_BASE_CONTEXT_VALUE) throw new Error(sentence);
  return value;
}

/** The nearest value. */
export const useRequiredContext = <Value>(context: Context<Value>, sentence: string): Value =>
  requireProvided(useContext(context), sentence);

export const withDocumentation = (sentence: string) => `${sentence} - ${DOCUMENTATION_ADDRESS}`;
