import { useStateStore } from '../../root/useStateStore';
import type { MessageListSettings } from './types';

const selectHeight = ({ height }: { height: number }) => height;

/** How much of the list the composer covers; nothing while it stands below the list. */
export const useFloatingComposerHeight = ({
  messageInputFloating,
  messageInputHeightStore,
}: MessageListSettings) =>
  useStateStore(messageInputFloating ? messageInputHeightStore.store : undefined, selectHeight);
