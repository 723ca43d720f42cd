import { useEffect } from 'react';
import {
  type Call,
  type CallUser,
  type Capability,
  OwnCapability,
  videoLoggerSystem,
} from '../../../clients/call';
import { useStableCallback } from '../../../common';
import { showAlert } from '../../../platform';
import { useHasPermissions } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';
import { useI18n } from '../i18n/I18nContext';
import type { Translate } from '../i18n/translator';

interface Request {
  user: CallUser;
  permission: Capability;
}

const WISHES: Partial<Record<Capability, string>> = {
  [OwnCapability.SEND_AUDIO]: 'is requesting to speak',
  [OwnCapability.SEND_VIDEO]: 'is requesting to share their camera',
  [OwnCapability.SCREENSHARE]: 'is requesting to present their screen',
};

const logFailure = (error: unknown) =>
  videoLoggerSystem.getLogger('usePermissionRequest').error('error handling permissions: ', error);

/** The answer holds for the one permission that the alert names, whatever else was asked for with it. */
function ask(call: Call, t: Translate, { permission, user }: Request, onClosed: () => void) {
  const wish = t(WISHES[permission] ?? 'is requesting permission: {{permission}}', { permission });
  const answer = (operation: 'grantPermissions' | 'revokePermissions') => () => {
    call[operation](user.id, [permission]).catch(logFailure);
    onClosed();
  };
  showAlert(
    t('Permissions Request'),
    `${user.name || user.id} ${wish}`,
    [
      { text: t('Reject'), onPress: answer('revokePermissions') },
      { text: t('Allow'), onPress: answer('grantPermissions') },
    ],
    { onDismiss: onClosed },
  );
}

/** One alert at a time: on a phone a second one would take the place of the first. Gives the undo. */
function answerRequests(call: Call, t: Translate) {
  const waiting: Request[] = [];

  function askNext() {
    const [request] = waiting;
    if (!request) return;
    ask(call, t, request, () => {
      if (waiting[0] !== request) return;
      waiting.shift();
      askNext();
    });
  }

  const stopListening = call.on('call.permission_request', ({ permissions, user }) => {
    for (const permission of permissions) {
      if (waiting.some((other) => other.user.id === user.id && other.permission === permission)) continue;
      if (waiting.push({ permission, user }) === 1) askNext();
    }
  });
  return () => {
    stopListening();
    waiting.length = 0;
  };
}

/** Asks a user who may change the others' permissions about each one that somebody requests. */
export function usePermissionRequest(): void {
  const call = useCall();
  // An app may hand over its texts anew at each draw, and the requests that wait must outlast that.
  const t = useStableCallback(useI18n().t);
  const mayDecide = useHasPermissions(OwnCapability.UPDATE_CALL_PERMISSIONS);
  useEffect(() => (call && mayDecide ? answerRequests(call, t) : undefined), [call, mayDecide, t]);
}
