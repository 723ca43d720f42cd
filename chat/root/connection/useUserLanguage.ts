import { useCallback, useSyncExternalStore } from 'react';
import type { DravelChat } from '../../../clients/chat';
import { DEFAULT_USER_LANGUAGE } from '../i18n/TranslationContext';

/** The language in the client's own record of its user, else the app's: a date is spoken amid the app's texts. */
export function useUserLanguage(client: DravelChat, appLanguage = DEFAULT_USER_LANGUAGE): string {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = client.on('user.updated', onChange);
      return () => subscription.unsubscribe();
    },
    [client],
  );
  return useSyncExternalStore(subscribe, () => client.user?.language || appLanguage);
}
