import type { StyleSheet } from 'react-native';
import {
  DEFAULT_MESSAGE_OVERLAY_TARGET_ID,
  useMessageOverlayRuntimeContext,
  useMessageOverlayTargetContext,
} from '../root/contexts/MessageOverlayContexts';
import { createStyles } from '../theme/createStyles';
import type { ChatTheme } from '../theme/defaultTheme';

/** True for a view that is lifted with its message, and so stands on the overlay's dark backdrop. */
export function useShouldUseOverlayStyles(): boolean {
  const { messageOverlayTargetId, overlayActive, overlayClosing } = useMessageOverlayRuntimeContext();
  const isInsideTarget = useMessageOverlayTargetContext();
  const isLifted = messageOverlayTargetId === DEFAULT_MESSAGE_OVERLAY_TARGET_ID || isInsideTarget;
  return overlayActive && !overlayClosing && isLifted;
}

/** Takes a text's usual colour, and gives it back or, on the backdrop, `lifted` (by default `textOnAccent`). */
type Ink = (resting: string, lifted?: string) => string;

/** As `createStyles`, for the small texts around a bubble, which change colour while their message is lifted. */
export function createLiftableStyles<Styles extends StyleSheet.NamedStyles<Styles>>(
  build: (theme: ChatTheme, ink: Ink) => Styles & StyleSheet.NamedStyles<Record<string, unknown>>,
) {
  const useResting = createStyles<Styles>((theme) => build(theme, (resting) => resting));
  const useLifted = createStyles<Styles>((theme) =>
    build(theme, (_, lifted) => lifted ?? theme.semantics.textOnAccent),
  );
  // biome-ignore lint/correctness/noComponentHookFactories: called once, while a module loads
  return function useStyles(): Styles {
    const resting = useResting();
    const lifted = useLifted();
    return useShouldUseOverlayStyles() ? lifted : resting;
  };
}
