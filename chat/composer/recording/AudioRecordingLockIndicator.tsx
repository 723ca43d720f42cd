import type { ComponentProps } from 'react';
import { useTrueAfter } from '../../../common';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { round } from '../../ui/shapes';
import { ContentView } from '../ContentView';
import { ICON_SIZE } from './look';

const SHOWN_LOCKED_MS = 2000;

export interface AudioRecordingLockIndicatorProps {
  /** It floats this far above its place. */
  messageInputHeight?: number;
  micLocked: boolean;
  style?: ComponentProps<typeof ContentView>['style'];
}

/** The padlock above the microphone. It closes when the recording is locked, and goes soon after. */
export function AudioRecordingLockIndicator({
  messageInputHeight,
  micLocked,
  style,
}: AudioRecordingLockIndicatorProps) {
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  const { arrowUpIcon, lockIcon } = messageComposer.audioRecordingLockIndicator;
  const { ChevronUp, Lock, Unlock } = useComponentsContext().icons;
  const isGone = useTrueAfter(SHOWN_LOCKED_MS, Boolean(micLocked));

  if (isGone) return null;
  return (
    <ContentView
      style={[styles.pill, { bottom: messageInputHeight }, style]}
      testID="recording-lock-indicator"
    >
      {micLocked ? (
        <Lock {...ICON_SIZE} stroke={semantics.accentPrimary} />
      ) : (
        <>
          <Unlock {...ICON_SIZE} stroke={semantics.textPrimary} {...lockIcon} />
          <ChevronUp {...ICON_SIZE} stroke={semantics.textPrimary} {...arrowUpIcon} />
        </>
      )}
    </ContentView>
  );
}

const useStyles = createStyles(({ messageComposer, semantics }) => ({
  pill: {
    ...round,
    backgroundColor: semantics.backgroundCoreElevation1,
    borderColor: semantics.borderCoreDefault,
    borderWidth: 1,
    boxShadow: '0px 2px 3.84px rgba(0, 0, 0, 0.25)',
    gap: primitives.spacingXxs,
    padding: primitives.spacingXs,
    ...messageComposer.audioRecordingLockIndicator.container,
  },
}));
