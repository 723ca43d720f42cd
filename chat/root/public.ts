export {
  type AnimationOverrides,
  type AnimationsContextValue,
  DEFAULT_ANIMATIONS,
  noTransitions,
  useAnimationsContext,
  WithAnimations,
} from './animations/AnimationsContext';
export { version } from './constants';
export * from './contexts/BottomSheetContext';
export * from './contexts/MessageContext';
export * from './contexts/MessageOverlayContexts';
export * from './contexts/OverlayContext';
export * from './contexts/OwnCapabilitiesContext';
export { Draveli18n } from './i18n/Draveli18n';
export { englishCalendarFormats } from './i18n/dateTimeParser';
export {
  TranslationContext,
  type TranslationContextValue,
  useTranslationContext,
} from './i18n/TranslationContext';
export { getTranslatedMessage, useTranslatedMessage } from './i18n/translatedMessage';
export { useDraveli18n } from './i18n/useDraveli18n';
export type { PlaybackStatus, RecordingStatus, SoundReturnType } from './native/mediaTypes';
export { iOS14RefreshGallerySelection, registerNativeHandlers } from './native/NativeHandlers';
export type { PickImageOptions } from './native/types';
export { useStableCallback } from './useStableCallback';
export { useStateStore } from './useStateStore';
