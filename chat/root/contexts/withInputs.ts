/**
 * Lays a caller's inputs over what a view reads from its contexts. An input that is `undefined` counts as not given,
 * so a wrapper may hand on its own optional ones. Without any, the result is `context` itself.
 */
export function withInputs<Context extends object, Inputs extends object>(context: Context, inputs: Inputs) {
  let laid = context;
  for (const name in inputs) {
    if (inputs[name] === undefined) continue;
    if (laid === context) laid = { ...context };
    (laid as Record<string, unknown>)[name] = inputs[name];
  }
  return laid as Context & Omit<Inputs, keyof Context>;
}

/** What a caller has really given, for spreading over a view's own properties. */
export const given = <Inputs extends object>(inputs: Inputs = {} as Inputs): Partial<Inputs> =>
  withInputs({}, inputs);
