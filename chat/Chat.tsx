import { type PropsWithChildren, useEffect, useMemo } from 'react';
import type { DravelChat, OfflineState } from '../clients/chat';
import { installNativeMultipartAdapter } from './adapters/upload/installNativeMultipartAdapter';
import { DEFAULT_MAX_SYNC_EVENTS_LIMIT } from './offline/constants';
import type { EncryptionKeyGetter } from './offline/SqliteClient';
import { useInitializeOfflineDb } from './offline/useInitializeOfflineDb';
import { useComponentsContext } from './root/components/ComponentsContext';
import { useAppSettingsGetter } from './root/connection/useAppSettingsGetter';
import { useClientSetup } from './root/connection/useClientSetup';
import { useClientUserId } from './root/connection/useClientUserId';
import { useConnectionLifecycle } from './root/connection/useConnectionLifecycle';
import { usePendingUploadsDefault } from './root/connection/usePendingUploadsDefault';
import { useUserLanguage } from './root/connection/useUserLanguage';
import { type ChatContextValue, ChatProvider, useCreateChatContext } from './root/contexts/ChatContext';
import type { Draveli18n } from './root/i18n/Draveli18n';
import { TranslationProvider } from './root/i18n/TranslationContext';
import { useDraveli18n } from './root/i18n/useDraveli18n';
import { useStateStore } from './root/useStateStore';
import type { ThemeStyle } from './theme/defaultTheme';
import { ThemeProvider, useTheme } from './theme/ThemeContext';

export interface ChatProps extends PropsWithChildren {
  /** Stays its maker's to disconnect. */
  client: DravelChat;
  /** On by default. */
  closeConnectionOnBackground?: boolean;
  /** Opens the chats from a database on the phone, and keeps what is done without a connection. Off by default. */
  enableOfflineSupport?: boolean;
  /** With it the offline database is encrypted. */
  getOfflineDbEncryptionKey?: EncryptionKeyGetter;
  /** The translator; an English one when absent. The one of the `OverlayProvider` above is not inherited. */
  i18nInstance?: Draveli18n;
  /** By default no message counts as written by an AI. Give a function that lasts: a new one draws every view anew. */
  isMessageAIGenerated?: ChatContextValue['isMessageAIGenerated'] | null;
  /** After more missed changes than this, the stored chats are loaded anew. 250 by default; false for no limit. */
  maxSyncEventsLimit?: number | false;
  /**
   * Theme overrides; without them the theme of the `OverlayProvider` above holds. A colour here changes that one token.
   * A brand's colour, which buttons and marks follow, belongs in the `theme` of `mergeThemes`.
   */
  style?: ThemeStyle | null;
  /** Sends files through the phone's native uploader, where it has one. A client that was routed so stays so. */
  useNativeMultipartUpload?: boolean;
}

const isNeverAIGenerated = () => false;
const selectReadyUser = ({ initialized, userId }: OfflineState) => ({
  readyFor: initialized ? userId : undefined,
});

/** The root of every chat view: hands down the client, the user's language and the theme. */
export function Chat({
  children,
  client,
  closeConnectionOnBackground,
  enableOfflineSupport = false,
  getOfflineDbEncryptionKey,
  i18nInstance,
  isMessageAIGenerated,
  maxSyncEventsLimit = DEFAULT_MAX_SYNC_EVENTS_LIMIT,
  style,
  useNativeMultipartUpload,
}: ChatProps) {
  const { theme } = useTheme();
  const { ChatLoadingIndicator } = useComponentsContext();
  const translators = useDraveli18n(i18nInstance);
  const userLanguage = useUserLanguage(client, i18nInstance?.language);
  const translation = useMemo(() => ({ ...translators, userLanguage }), [translators, userLanguage]);

  useConnectionLifecycle(client, closeConnectionOnBackground);
  usePendingUploadsDefault(client, enableOfflineSupport);
  const userId = useClientUserId(client);
  useClientSetup(client, enableOfflineSupport);
  useEffect(() => {
    if (useNativeMultipartUpload) installNativeMultipartAdapter(client);
  }, [client, useNativeMultipartUpload]);
  const offlineDb = useInitializeOfflineDb({
    client,
    enabled: enableOfflineSupport,
    options: { getEncryptionKey: getOfflineDbEncryptionKey, maxSyncEventsLimit },
    userID: userId,
  });
  const { readyFor } = useStateStore(offlineDb?.state, selectReadyUser) ?? {};
  const ready = !enableOfflineSupport || !userId || readyFor === userId;
  const getAppSettings = useAppSettingsGetter({ client, ready, userId });
  const chat = useCreateChatContext({
    client,
    getAppSettings,
    isMessageAIGenerated: isMessageAIGenerated ?? isNeverAIGenerated,
  });

  if (!ready) return ChatLoadingIndicator ? <ChatLoadingIndicator /> : null;
  return (
    <ChatProvider value={chat}>
      <TranslationProvider value={translation}>
        <ThemeProvider mergedStyle={style ? undefined : theme} style={style}>
          {children}
        </ThemeProvider>
      </TranslationProvider>
    </ChatProvider>
  );
}
