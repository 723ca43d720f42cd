/*
 * Draws the active command's name as a pill before the text, with a cross that drops the command.
 * Both components read the command from the composer's state, so a press on the cross only clears
 * it there, and the chip goes once that state has changed. `CommandChip` adds the zoom and the
 * margins and draws nothing without a command; `GiphyChip` is the bare pill.
 */
import { useEffect } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Reach } from '../../ui/Reach';
import { round } from '../../ui/shapes';
import { strongFinePrint } from '../../ui/textStyles';
import { useActiveCommand } from '../composerState';
import { row } from '../look';
import { Zooming } from '../Zooming';

/** Stands before the text while a command is active. */
export function CommandChip() {
  const styles = useStyles();
  const { layout } = useAnimationsContext().transitions.composerContent;
  const { attachmentManager, textComposer } = useMessageComposer();
  const command = useActiveCommand();

  // Runs on mount and when the composer changes, not for each new attachment: a command that is
  // set beside attachments at that moment is dropped. It stands before the early return because
  // hooks have to run in every render.
  useEffect(() => {
    if (attachmentManager.attachments.length) textComposer.clearCommand();
  }, [attachmentManager, textComposer]);

  if (!command) return null;
  return (
    <Zooming layout={layout} style={styles.holder}>
      <GiphyChip />
    </Zooming>
  );
}

export function GiphyChip() {
  const styles = useStyles();
  const { textOnInverse } = useTheme().theme.semantics;
  const { icons } = useComponentsContext();
  const { textComposer } = useMessageComposer();
  // Used by itself, the pill may find no command. `unmute` gives UNMUTE, no command an empty
  // label.
  const command = useActiveCommand();
  return (
    <View style={styles.pill}>
      <icons.Lightning fill={textOnInverse} size={16} />
      <Text style={styles.name}>{command?.name?.toUpperCase()}</Text>
      <Pressable
        aria-label={useA11yLabel('common.close.accessibilityLabel')}
        hitSlop={primitives.spacingSm}
        onPress={() => textComposer.clearCommand()}
        role="button"
        testID="clear-command-button"
      >
        <Reach x={primitives.spacingSm} />
        <icons.Cross size={16} stroke={textOnInverse} />
      </Pressable>
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  holder: { alignSelf: 'flex-end', paddingEnd: primitives.spacingXs, paddingStart: 10, paddingVertical: 10 },
  pill: {
    ...round,
    ...row,
    backgroundColor: semantics.badgeBgInverse,
    gap: primitives.spacingXxs,
    height: 24,
    paddingHorizontal: primitives.spacingXs,
  },
  name: { ...strongFinePrint, color: semantics.textOnInverse },
}));
