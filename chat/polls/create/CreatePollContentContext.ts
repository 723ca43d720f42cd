import { useContext } from 'react';
import type { StateStore } from '../../../clients/chat';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { createScopedContext } from '../../root/contexts/scopedContext';

export const DEFAULT_OPTION_GAP = 8;

export interface CreatePollContentContextValue {
  /** Closes in the next frame, once however often it is called. */
  closePollCreationDialog: () => void;
  /** Creates the poll, sends it and closes. After a failure the form stays as it is. */
  createAndSendPoll: () => Promise<void>;
  createPollOptionGap?: number;
  modalStateStore?: StateStore<{ isClosing: boolean }>;
  sendMessage: () => Promise<void>;
}

const CreatePollContentContext =
  createScopedContext<CreatePollContentContextValue>('CreatePollContentContext');

export const CreatePollContentProvider = CreatePollContentContext.Provider;

/** Never fails: outside the dialog every field is absent. */
export const useCreatePollContentContext = () => useContext(CreatePollContentContext);

export const usePollComposer = () => useMessageComposer().pollComposer;

export function useOptionGap(): number {
  const { createPollOptionGap: gap = DEFAULT_OPTION_GAP } = useCreatePollContentContext();
  return Number.isFinite(gap) && gap > 0 ? gap : 0;
}
