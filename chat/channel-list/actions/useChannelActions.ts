/*
 * Binds the channel operations to one channel and gives a table of functions that are ready to
 * call. Each hands its operation and the optional callbacks to one shared runner, which makes the
 * call and shows the notice. The user operations pass through `onOtherMember`, so here they act on
 * the other person of a direct chat.
 */
import { useMemo } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import type { ChannelImage, ChannelOperation, UploadChannelImage } from './channelOperations';
import * as operations from './channelOperations';
import { type ActionCallbacks, useOperationRunner } from './operations';
import { userOperations } from './useUserActions';

export type ChannelActions = ReturnType<typeof useChannelActions>;

/** The operations on one channel. Each reports its outcome as a notification; the table keeps its identity while the channel does. */
export function useChannelActions(channel?: ChatChannel) {
  // Without a channel the actions do nothing. Callbacks are not awaited here: an action's promise
  // settles without waiting for an asynchronous callback to end.
  const run = useOperationRunner(channel, { context: { channel }, emitter: 'ChannelActions' });
  return useMemo(() => {
    // An operation is planned when its action is called, not when the table is made. It therefore
    // uses the client and translator of the latest render for this channel, although the table
    // itself is older.
    const action = (operation: ChannelOperation) => (callbacks?: ActionCallbacks) =>
      run(operation, callbacks);
    return {
      addMembers: (ids: string[], callbacks?: ActionCallbacks) => run(operations.addMembers(ids), callbacks),
      removeMembers: (ids: string[], callbacks?: ActionCallbacks) =>
        run(operations.removeMembers(ids), callbacks),
      pin: action(operations.pin),
      unpin: action(operations.unpin),
      archive: action(operations.archive),
      unarchive: action(operations.unarchive),
      leave: action(operations.leave),
      deleteChannel: action(operations.deleteChannel),
      updateName: (name: string, callbacks?: ActionCallbacks) => run(operations.updateName(name), callbacks),
      // `upload` comes after the callbacks, so a caller with an upload but no callbacks passes
      // undefined between them.
      updateImage: (image: ChannelImage | null, callbacks?: ActionCallbacks, upload?: UploadChannelImage) =>
        run(operations.updateImage(image, upload), callbacks),
      muteUser: action(operations.onOtherMember(userOperations.muteUser)),
      unmuteUser: action(operations.onOtherMember(userOperations.unmuteUser)),
      muteChannel: action(operations.mute),
      unmuteChannel: action(operations.unmute),
      blockUser: action(operations.onOtherMember(userOperations.blockUser)),
      unblockUser: action(operations.onOtherMember(userOperations.unblockUser)),
    };
  }, [run]);
}
