import { useEffect, useRef } from 'react';
import { CallingState, type Capability } from '../../../clients/call';
import { showAlert } from '../../../platform';
import { useCallCallingState, useHasPermissions } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';

export interface PermissionNotificationProps {
  permission: Capability;
  messageApproved: string;
  messageRevoked: string;
}

/** Tells the user when a permission of theirs is granted or taken away during a joined call. */
export function usePermissionNotification({
  messageApproved,
  messageRevoked,
  permission,
}: PermissionNotificationProps): void {
  const call = useCall();
  const isJoined = useCallCallingState() === CallingState.JOINED;
  const isHeld = useHasPermissions(permission);
  const previous = useRef({ call, isHeld, isJoined, permission });

  useEffect(() => {
    const before = previous.current;
    previous.current = { call, isHeld, isJoined, permission };
    // What the user holds on joining is no news, although it may become known in the same draw.
    const isComparable = before.isJoined && before.call === call && before.permission === permission;
    if (isJoined && isComparable && isHeld !== before.isHeld)
      showAlert(isHeld ? messageApproved : messageRevoked);
  });
}
