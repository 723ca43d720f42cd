import type { ComponentType } from 'react';
import type { Call } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';

const numbers = new WeakMap<Call, number>();
let callsSeen = 0;

function numberOf(call: Call | undefined) {
  if (!call) return 0;
  if (!numbers.has(call)) numbers.set(call, ++callsSeen);
  return numbers.get(call);
}

/** Makes a view begin anew with each call: an app may hand its provider the next one while the view is shown. */
export function perCall<Props extends object>(View: ComponentType<Props>) {
  return function PerCall(props: Props) {
    return <View {...props} key={numberOf(useCall())} />;
  };
}
