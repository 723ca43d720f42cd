import { type PropsWithChildren, useMemo } from 'react';
import type { DravelChat } from '../clients/chat';
import { useAppSettingsGetter } from './root/connection/useAppSettingsGetter';
import { useClientSetup } from './root/connection/useClientSetup';
import { useClientUserId } from './root/connection/useClientUserId';
import { useConnectionLifecycle } from './root/connection/useConnectionLifecycle';
import { useUserLanguage } from './root/connection/useUserLanguage';
import { type ChatContextValue, ChatProvider, useCreateChatContext } from './root/contexts/ChatContext';
import type { Draveli18n } from './root/i18n/Draveli18n';
import { TranslationProvider } from './root/i18n/TranslationContext';
import { useDraveli18n } from './root/i18n/useDraveli18n';
import type { ThemeStyle } from './theme/defaultTheme';
import { ThemeProvider, useTheme } from './theme/ThemeContext';

export interface ChatProps extends PropsWithChildren {
  /** Stays its maker's to disconnect. */
  client: DravelChat;
  /** On by default. */
  closeConnectionOnBackground?: boolean;
  /** The translator; an English one when absent. */
  i18nInstance?: Draveli18n;
  /** By default no message counts as written by an AI. */
  isMessageAIGenerated?: ChatContextValue['isMessageAIGenerated'];
  /** Theme overrides; without them the theme of the `OverlayProvider` above holds. */
  style?: ThemeStyle;
}

const isNeverAIGenerated = () => false;

/** The root of every chat view: hands down the client, the user's language and the theme. */
export function Chat({
  children,
  client,
  closeConnectionOnBackground,
  i18nInstance,
  isMessageAIGenerated = isNeverAIGenerated,
  style,
}: ChatProps) {
  const { theme } = useTheme();
  const translators = useDraveli18n(i18nInstance);
  const userLanguage = useUserLanguage(client);
  const translation = useMemo(() => ({ ...translators, userLanguage }), [translators, userLanguage]);

  useConnectionLifecycle(client, closeConnectionOnBackground);
  useClientSetup(client);
  const userId = useClientUserId(client);
  const getAppSettings = useAppSettingsGetter({ client, userId });
  const chat = useCreateChatContext({ client, getAppSettings, isMessageAIGenerated });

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
