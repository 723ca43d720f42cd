import { useLayoutEffect, useRef, useState } from 'react';
import { isCanceledError, StateStore } from '../../../clients/chat';
import { useWhileShown } from '../../../common';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useStableCallback } from '../../root/useStableCallback';
import { CreatePollContent } from './CreatePollContent';
import { CreatePollContentProvider, DEFAULT_OPTION_GAP } from './CreatePollContentContext';

export interface CreatePollProps {
  closePollCreationDialog?: () => void;
  /** The room between two option rows. */
  createPollOptionGap?: number;
  sendMessage: () => Promise<void>;
}

function useCreatePoll({ closePollCreationDialog, sendMessage }: CreatePollProps) {
  const composer = useMessageComposer();
  const [modalStateStore] = useState(() => new StateStore({ isClosing: false }));
  const frame = useRef(0);
  const isSubmitting = useRef(false);

  // No later than the next screen shows: `sendMessage` then sends what is written there, and this calls the poll off.
  useLayoutEffect(
    () => () => {
      cancelAnimationFrame(frame.current);
      composer.pollComposer.initState();
    },
    [composer],
  );

  // The frame between the flag and the close lets the form drop its leaving animations.
  const close = useStableCallback(() => {
    if (modalStateStore.getLatestValue().isClosing) return;
    modalStateStore.partialNext({ isClosing: true });
    frame.current = requestAnimationFrame(() => closePollCreationDialog?.());
  });

  // A form that was closed meanwhile may have been opened anew, for another poll.
  const closeOwn = useWhileShown(close);

  const createAndSendPoll = useStableCallback(async () => {
    if (isSubmitting.current) return;
    isSubmitting.current = true;
    try {
      await composer.createPoll();
      await sendMessage();
      closeOwn();
    } catch (error) {
      isSubmitting.current = false;
      if (!isCanceledError(error)) console.error('Error creating a poll and sending a message:', error);
    }
  });

  return { closePollCreationDialog: close, createAndSendPoll, modalStateStore };
}

function Form(props: CreatePollProps) {
  const Content = useComponentsContext().CreatePollContent ?? CreatePollContent;
  const { createPollOptionGap = DEFAULT_OPTION_GAP, sendMessage } = props;
  return (
    <CreatePollContentProvider value={{ ...useCreatePoll(props), createPollOptionGap, sendMessage }}>
      <Content />
    </CreatePollContentProvider>
  );
}

/** The form in which a member writes a poll. Whatever was entered goes with it. */
export function CreatePoll(props: CreatePollProps) {
  // Its fields and switches show what was entered in them, of which the composer of another chat knows nothing.
  return <Form key={useMessageComposer().id} {...props} />;
}
