import { useMemo } from 'react';
import type { AccessibilityActionEvent, AccessibilityProps } from 'react-native';
import { useAccessibilityContext } from '../../root/accessibility/AccessibilityContext';
import { mergeAccessibilityActions } from '../../root/accessibility/a11yUtils';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import {
  SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY,
  SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY,
} from '../overlays/ScrollToBottomButton';

export const SCROLL_TO_BOTTOM_ACCESSIBILITY_ACTION_NAME = 'dravelScrollToBottom';

type ActionProps = Pick<AccessibilityProps, 'accessibilityActions' | 'onAccessibilityAction'>;

interface Params extends ActionProps {
  onScrollToBottom: () => unknown;
  unreadCount?: number;
  /** The button is shown. */
  visible: boolean;
}

/** Adds to the caller's screen-reader actions one that does what the scroll-to-bottom button does. */
export function useScrollToBottomAccessibilityAction(params: Params): ActionProps {
  const {
    accessibilityActions: given,
    onAccessibilityAction,
    onScrollToBottom,
    unreadCount,
    visible,
  } = params;
  const { t } = useTranslationContext();
  const isOffered = useAccessibilityContext().enabled && visible;

  const accessibilityActions = useMemo(() => {
    if (!isOffered) return given?.length ? given : undefined;
    const label = unreadCount
      ? t(SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY, { count: unreadCount })
      : t(SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY);
    return mergeAccessibilityActions(given, [{ label, name: SCROLL_TO_BOTTOM_ACCESSIBILITY_ACTION_NAME }]);
  }, [given, isOffered, t, unreadCount]);

  const onAction = useStableCallback((event: AccessibilityActionEvent) =>
    event.nativeEvent.actionName === SCROLL_TO_BOTTOM_ACCESSIBILITY_ACTION_NAME
      ? onScrollToBottom()
      : onAccessibilityAction?.(event),
  );

  return {
    accessibilityActions,
    onAccessibilityAction: isOffered || onAccessibilityAction ? onAction : undefined,
  };
}
