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

/** The nearest value. Outside every provider it fails with `sentence`: the calling code is set up wrongly. */
export function useRequiredContext<Value>(context: Context<Value>, sentence: string): Value {
  const value = useContext(context);
  if (value === DEFAULT_BASE_CONTEXT_VALUE) throw new Error(sentence);
  return value;
}

export const withDocumentation = (sentence: string) => `${sentence} - ${DOCUMENTATION_ADDRESS}`;
