import { useEffect } from 'react';
import { Text, View } from 'react-native';
import type { CallParticipant } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';
import { type CallReactionOption, defaultEmojiReactions } from '../../providers/icons/reactions';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import { CENTRED, square } from '../shared/layout';

export interface ParticipantReactionProps {
  /** The upper corner that it stands in; "end" unless given. */
  corner?: 'start' | 'end';
  hideAfterTimeoutInMs?: number;
  participant: CallParticipant;
  /** A reaction that is not among them is not shown. */
  supportedReactions?: readonly CallReactionOption[];
}

/** The emoji that a participant last sent, for a few seconds. */
export function ParticipantReaction({
  corner = 'end',
  hideAfterTimeoutInMs = 5500,
  participant: { reaction, sessionId },
  supportedReactions = defaultEmojiReactions,
}: ParticipantReactionProps) {
  const styles = useStyles();
  const call = useCall();

  useEffect(() => {
    if (!call) return;
    const timer = setTimeout(() => {
      // A tile's record lags behind the call's, which may hold a reaction that has not been shown yet.
      const latest = call.state.participants.find((other) => other.sessionId === sessionId)?.reaction;
      if (!latest || latest === reaction) call.resetReaction(sessionId);
    }, hideAfterTimeoutInMs);
    return () => clearTimeout(timer);
  }, [call, hideAfterTimeoutInMs, reaction, sessionId]);

  const icon =
    reaction && supportedReactions.find((option) => option.emoji_code === reaction.emoji_code)?.icon;
  if (!icon) return null;
  return (
    <View style={styles.container}>
      <View style={[styles.bubble, corner === 'start' && styles.atStart]}>
        <Text style={styles.reaction}>{icon}</Text>
      </View>
    </View>
  );
}

const useStyles = createStyles(({ colors, participantReaction, typefaces, variants }) => ({
  container: { flex: 1, zIndex: Z_INDEX.IN_FRONT, ...participantReaction.container },
  bubble: {
    ...CENTRED,
    ...square(variants.roundButtonSizes.md),
    alignSelf: 'flex-end',
    backgroundColor: colors.sheetOverlay,
    borderRadius: variants.borderRadiusSizes.sm,
    marginHorizontal: variants.spacingSizes.md,
    marginTop: variants.spacingSizes.md,
  },
  atStart: { alignSelf: 'flex-start' },
  reaction: { ...participantReaction.reaction, ...typefaces.heading6 },
}));
