import vm from 'node:vm';

/** What crosses between a bundle and its native side has no types. */
// biome-ignore lint/suspicious/noExplicitAny: the libraries' private protocols are declared nowhere
export type Loose = any;

/** What native code offers under one name: functions, classes and constants. */
export type Members = Record<
  string,
  ((...args: Loose[]) => unknown) | object | string | number | boolean | null
>;

export interface Runtime {
  global: Loose;
  run(code: string, filename?: string): unknown;
}

/** Node's engine has these, and the phone's has not. */
const MISSING_BUILT_INS = [
  ...['WebAssembly', 'SharedArrayBuffer', 'Atomics', 'FinalizationRegistry', 'Iterator', 'console'].map(
    (name) => `globalThis.${name}`,
  ),
  ...['Segmenter', 'PluralRules', 'RelativeTimeFormat', 'ListFormat', 'DisplayNames', 'Locale'].map(
    (name) => `Intl.${name}`,
  ),
  'Array.prototype.toSorted',
  'Array.fromAsync',
];

/** A runtime with the language alone: every other global comes from the bundle or from `globals`. */
export function createRuntime(globals: Members): Runtime {
  const context = vm.createContext({ TextEncoder, atob, btoa, ...globals });
  const run = (code: string, filename?: string) => vm.runInContext(code, context, { filename });
  run(`globalThis.global = globalThis; ${MISSING_BUILT_INS.map((name) => `delete ${name};`).join('')}`);
  return { global: run('globalThis'), run };
}

/** Answers every member that is not given with `answer`, which by default does nothing. */
export function lenient(given: Members = {}, answer: () => unknown = () => undefined): Loose {
  return new Proxy(given, {
    get: (own, key) =>
      typeof key !== 'string' || key in own || key === 'then' ? Reflect.get(own, key) : answer,
  });
}
