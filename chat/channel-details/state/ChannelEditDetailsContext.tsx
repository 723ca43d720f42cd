/*
 * Keeps a draft of a channel's name and picture for the edit form below it, and sends the edited
 * parts on request. Form parts reach the store through the context, write the draft there and then
 * call `submit`, which compares the draft with the initial values and hands the changes to the
 * channel's actions. The two upload options travel in the same context value, and a custom upload
 * is applied at submission.
 */
import { type PropsWithChildren, useMemo, useState } from 'react';
import type { PickedFile } from '../../../clients/chat';
import { useChannelActions } from '../../channel-list/actions/useChannelActions';
import { createScopedContext, useRequiredContext } from '../../root/contexts/scopedContext';
import { useStableCallback } from '../../root/useStableCallback';
import { DetailsTarget, useChannelDetailsContext } from './ChannelDetailsContext';
import { EditChannelDetailsStore, isImageEdited, isNameEdited } from './EditChannelDetailsStore';

export interface ChannelEditOptions {
  /** From 0 to 1, for a picture that is taken or chosen. Full quality unless given. */
  compressImageQuality?: number;
  /** Uploads the picture in place of the client, and answers with its address. */
  doFileUploadRequest?: (image: PickedFile) => Promise<{ file: string }>;
}

export interface ChannelEditDetailsContextValue extends ChannelEditOptions {
  store: EditChannelDetailsStore;
  /** Sends what was edited. Rejects if a part failed, which the user has been told by then. */
  submit: () => Promise<void>;
}

const MISSING =
  'The useChannelEditDetailsContext hook was called outside of the ChannelEditDetailsContext provider. Render the channel edit UI inside a ChannelEditDetailsProvider.';

export const ChannelEditDetailsContext =
  createScopedContext<ChannelEditDetailsContextValue>('ChannelEditDetailsContext');
export const useChannelEditDetailsContext = () => useRequiredContext(ChannelEditDetailsContext, MISSING);

function Provider({
  children,
  compressImageQuality,
  doFileUploadRequest,
}: PropsWithChildren<ChannelEditOptions>) {
  const { channel } = useChannelDetailsContext();
  const { updateImage, updateName } = useChannelActions(channel);
  // The initializer runs once per mount, so later renders keep the draft even if the channel
  // object changes.
  const [store] = useState(() => new EditChannelDetailsStore(channel));

  const submit = useStableCallback(async () => {
    const state = store.state.getLatestValue();
    // Turns undefined into null as well. An untouched picture is still not cleared, since
    // `isImageEdited` looks at the state and gives false for undefined.
    const image = state.updatedImage ?? null;
    const upload = image && doFileUploadRequest ? () => doFileUploadRequest(image) : undefined;
    const errors: unknown[] = [];
    // Failures are collected here through the callback, so that one failed part does not hide the
    // result of the other.
    const callbacks = { onFailure: (error: unknown) => errors.push(error) };
    await Promise.all([
      isNameEdited(state) && updateName(state.currentName, callbacks),
      isImageEdited(state) && updateImage(image, callbacks, upload),
    ]);
    if (errors.length) throw new AggregateError(errors, 'Failed to update channel details');
  });

  const value = useMemo(
    () => ({ compressImageQuality, doFileUploadRequest, store, submit }),
    [compressImageQuality, doFileUploadRequest, store, submit],
  );
  return <ChannelEditDetailsContext value={value}>{children}</ChannelEditDetailsContext>;
}

/**
 * The inner component has to sit below `DetailsTarget`: its key holds the cid, so another channel
 * remounts the store and drops the old draft.
 */
export function ChannelEditDetailsProvider(props: PropsWithChildren<ChannelEditOptions>) {
  return (
    <DetailsTarget kind="channel-edit-details">
      <Provider {...props} />
    </DetailsTarget>
  );
}
