import type { PropsWithChildren } from 'react';
import type { OwnCapability } from '../../../clients/call';
import { useOwnCapabilities } from './callStateHooks';

/** Shows its child only while the user holds all of these capabilities in the current call. */
export function Restricted({
  children,
  requiredGrants,
}: PropsWithChildren<{ requiredGrants: OwnCapability[] }>) {
  const held = useOwnCapabilities();
  return requiredGrants.every((grant) => held?.includes(grant)) ? children : null;
}
