import { useEffect } from 'react';
import type { LocalAttachment } from '../clients/chat';
import { useFakeChat } from './fakeChat';

/** Makes the client report uploads that stand still, each at its percentage or before its first byte. */
export function useStandingUploads(standing: [attachment: LocalAttachment, percent?: number][]) {
  const { state } = useFakeChat().client.uploadManager;
  useEffect(() => {
    const entries = standing.map(([{ localMetadata }, uploadProgress]) => [
      localMetadata.id,
      { uploadProgress },
    ]);
    state.next({ uploads: Object.fromEntries(entries) });
  }, [standing, state]);
}
