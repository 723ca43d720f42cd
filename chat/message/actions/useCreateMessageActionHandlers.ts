import { useMemo } from 'react';
import type { Message } from '../../../clients/chat';
import { useScreenReaderEnabled } from '../../root/accessibility/ScreenReaderContext';
import { type MessageActionHandlers, useMessageContext } from '../../root/contexts/MessageContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useAfterKeyboardOpenCallback } from '../../root/view-hooks/useAfterKeyboardOpenCallback';
import { usePortalSettledCallback } from '../../root/view-hooks/usePortalSettledCallback';
import { createMessageActionHandlers, type MessageActionInputs } from './handlers';
import { useSceneOfMessage } from './useSceneOfMessage';

/** Runs the callback once the composer is back from its closing portal, has the focus and the keyboard shows. */
export const useWithPortalKeyboardSafety = <Args extends unknown[]>(callback: (...args: Args) => unknown) =>
  usePortalSettledCallback(useAfterKeyboardOpenCallback(callback));

/** The record keeps its identity until another message comes, and its handlers act on the latest inputs. */
export function useCreateMessageActionHandlers(inputs: MessageActionInputs): MessageActionHandlers {
  const { t, userLanguage } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  const { inputBoxRef } = useMessageInputContext();
  const isScreenReaderOn = useScreenReaderEnabled();
  const startEditing = useWithPortalKeyboardSafety((asked: Message) =>
    // The keyboard moves the list, and a recycled row may show another message by then.
    inputs.setEditingState(inputs.message.id === asked.id ? inputs.message : asked),
  );

  const getScene = useSceneOfMessage({
    ...inputs,
    addNotification,
    focusInputForScreenReader: () => isScreenReaderOn && inputBoxRef?.current?.focus(),
    startEditing,
    t,
    userLanguage,
  });
  return useMemo(() => createMessageActionHandlers(getScene), [getScene]);
}

export const useMessageActionHandlers = () => useMessageContext().messageActionHandlers;
