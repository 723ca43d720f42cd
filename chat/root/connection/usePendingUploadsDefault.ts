import { useEffect } from 'react';
import type { DravelChat } from '../../../clients/chat';

/** With offline support a message may be sent before its uploads have run, unless the app has said otherwise. */
export function usePendingUploadsDefault(client: DravelChat, hasOfflineSupport: boolean) {
  useEffect(() => {
    const { pendingUploadsEnabled } = client.config.getConfig('messageComposer')?.attachments ?? {};
    if (hasOfflineSupport && pendingUploadsEnabled === undefined)
      client.config.setConfig('messageComposer', { attachments: { pendingUploadsEnabled: true } });
  }, [client, hasOfflineSupport]);
}
