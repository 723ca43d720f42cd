import { useContext } from 'react';
import { TranslationContext } from '../i18n/TranslationContext';
import { asDynamicKey, type TextParameters } from '../i18n/translator';
import { useAccessibilityContext } from './AccessibilityContext';

/** The translated label, or nothing while accessibility is off. It works outside every provider. */
export function useA11yLabel(key: string | undefined, parameters?: TextParameters): string | undefined {
  const { enabled } = useAccessibilityContext();
  const { t } = useContext(TranslationContext);
  return enabled && key ? t(asDynamicKey(key), parameters) : undefined;
}
