/*
 * Gives the composer's buttons and views small, subscribed readings of the composer's state:
 * flags, the active command, attachments, link previews and the cooldown. Flags that the composer
 * computes go through `useCompositionFlag`, while the rest select from a single store. The
 * composer comes from its context, and the cooldown belongs to the channel.
 */
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import {
  type ChatChannel,
  type Command,
  type LinkPreview,
  LinkPreviewsManager,
  type MessageComposer,
  type TextComposerState,
} from '../../clients/chat';
import { useChannelContext } from '../root/contexts/ChannelContext';
import { useMessageComposer } from '../root/contexts/MessageComposerContext';
import { useStateStore } from '../root/useStateStore';

/** A yes or no about the composition. Its caller redraws when the answer turns, and not with every letter. */
export function useCompositionFlag(read: (composer: MessageComposer) => boolean): boolean {
  const composer = useMessageComposer();
  // Kept stable per composer, because `useSyncExternalStore` subscribes anew whenever it gets
  // another function.
  const subscribe = useCallback(
    (onChange: () => void) => {
      // The flags are computed from the composer and have no store of their own, so these two
      // stores give the signal to read again. A flag that depends on anything else would go stale.
      const undos = [
        composer.editingAuditState.subscribe(onChange),
        composer.configState.subscribe(onChange),
      ];
      return () => {
        for (const undo of undos) undo();
      };
    },
    [composer],
  );
  // `read` must return a plain boolean. React compares the results by identity, so a fresh object
  // each time would make it render again and again.
  return useSyncExternalStore(subscribe, () => read(composer));
}

export const useMessageComposerHasSendableData = () => useCompositionFlag((each) => each.hasSendableData);

export const useHasAttachments = () =>
  useCompositionFlag(({ attachmentManager }) => attachmentManager.attachments.length > 0);

export const useIsCommandDisabled = (command: Command) =>
  useCompositionFlag((composer) => composer.isCommandDisabled(command));

export const textComposerStateSelector = ({ command }: TextComposerState) => ({ command });

/**
 * Turns a `null` command into `undefined`, so callers have one value for "none".
 */
export const useActiveCommand = () =>
  useStateStore(useMessageComposer().textComposer.state, textComposerStateSelector).command ?? undefined;

/** The attachments, and the counters as they stood when the list last changed. */
export function useAttachmentManagerState() {
  const manager = useMessageComposer().attachmentManager;
  // Ignores the state it is handed and reads the manager's getters instead. A counter that changes
  // without a change in `manager.state` is therefore not seen.
  const select = useCallback(
    () => ({
      attachments: manager.attachments,
      availableUploadSlots: manager.availableUploadSlots,
      blockedUploadsCount: manager.blockedUploadsCount,
      failedUploadsCount: manager.failedUploadsCount,
      isUploadEnabled: manager.isUploadEnabled,
      pendingUploadsCount: manager.pendingUploadsCount,
      successfulUploadsCount: manager.successfulUploadsCount,
      uploadsInProgressCount: manager.uploadsInProgressCount,
    }),
    [manager],
  );
  return useStateStore(manager.state, select);
}

const selectPreviews = ({ previews }: { previews: Map<string, LinkPreview> }) => ({ previews });

/** The link previews that have loaded. */
export function useLinkPreviews(): LinkPreview[] {
  const { previews } = useStateStore(useMessageComposer().linkPreviewsManager.state, selectPreviews);
  // The list keeps its identity until the store holds another `Map`. Adding to the same `Map` in
  // place would not refresh it.
  return useMemo(() => [...previews.values()].filter(LinkPreviewsManager.previewIsLoaded), [previews]);
}

export const useHasLinkPreviews = () => useLinkPreviews().length > 0;

const selectSeconds = ({ cooldownRemaining = 0 }) => ({ seconds: cooldownRemaining });
/**
 * Selects a flag and not the number: going from 5 seconds to 4 leaves `isCooling` true, and it
 * turns false at 0. A missing value counts as 0, so no cooldown.
 */
const selectIsCooling = ({ cooldownRemaining = 0 }) => ({ isCooling: cooldownRemaining > 0 });

/** The seconds that the member still has to wait in a channel with slow mode. */
export function useCooldownRemaining(channel?: ChatChannel) {
  // Read even when a channel is passed, since a hook can't be skipped. The passed channel then
  // takes precedence.
  const own = useChannelContext().channel;
  return useStateStore((channel ?? own).cooldownTimer.state, selectSeconds).seconds;
}

export const useIsCooldownActive = () =>
  useStateStore(useChannelContext().channel.cooldownTimer.state, selectIsCooling).isCooling;
