import { useEffect, useMemo } from 'react';
import { useStateStore } from '../useStateStore';
import type { I18nState } from './BaseI18n';
import { Draveli18n } from './Draveli18n';

const selectTranslators = ({ t, tDateTimeParser }: I18nState) => ({ t, tDateTimeParser });

/** Starts the given instance, or an English one of its own, and follows its translator and date parser. */
export function useDraveli18n(i18nInstance?: Draveli18n): I18nState {
  const instance = useMemo(() => i18nInstance ?? new Draveli18n(), [i18nInstance]);

  useEffect(() => {
    instance.init().catch((error: unknown) => console.warn('Draveli18n failed to initialize', error));
  }, [instance]);

  return useStateStore(instance.state, selectTranslators);
}
