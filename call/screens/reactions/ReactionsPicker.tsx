/*
 * Draws the emoji column over the reactions button and sends one chosen reaction. Position and
 * size derive from the button's frame, so the column ends where the button begins. A press on an
 * emoji sends and closes; a press elsewhere on the column or on the dimmer only closes. Closing
 * first shrinks the emoji through the shared scale and then asks the parent, which owns the open
 * state, to remove the picker.
 */
import { useEffect, useRef } from 'react';
import { type LayoutRectangle, Pressable, type TextStyle } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { videoLoggerSystem } from '../../../clients/call';
import { isRightToLeft } from '../../../platform';
import { useCall } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { type CallReactionOption, defaultEmojiReactions } from '../../providers/icons/reactions';
import { ComponentTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED, square } from '../shared/layout';

const ITEM_SHARE_OF_WIDTH = 0.8;

export interface ReactionsPickerProps {
  /**
   * Called when the closing animation ends. A second press that interrupts the animation can cause
   * a second call, so it has to bear repetition.
   */
  onRequestedClose: () => void;
  /** The button's frame within the parent that it shares with the picker. */
  reactionsButtonLayoutRectangle?: LayoutRectangle;
  supportedReactions?: readonly CallReactionOption[];
}

/** The column of emoji that stands on the reactions button, and the dimmer that covers the button meanwhile. */
export function ReactionsPicker({
  onRequestedClose,
  reactionsButtonLayoutRectangle: frame,
  supportedReactions = defaultEmojiReactions,
}: ReactionsPickerProps) {
  const gap = useTheme().theme.variants.spacingSizes.xs;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  const scale = useSharedValue(0.5);
  const isSent = useRef(false);

  useEffect(() => {
    scale.value = withTiming(1, { duration: 800, easing: Easing.elastic(3) });
  }, [scale]);

  function close() {
    // Reanimated runs the callback on the UI thread, so the parent's function is handed back to
    // the React Native thread.
    scale.value = withTiming(0.2, { duration: 150, easing: Easing.linear }, () =>
      scheduleOnRN(onRequestedClose),
    );
  }

  function send({ custom, emoji_code, type }: CallReactionOption) {
    // While it closes, the second half of a double tap still lands on it.
    if (isSent.current) return;
    // A ref changes at once, whereas state would let a second press through before the next
    // render.
    isSent.current = true;
    const reaction = { custom, emoji_code, type };
    // Not awaited: a refusal is logged while the picker closes, and without a call nothing is
    // sent.
    call?.sendReaction(reaction).catch((error) => {
      videoLoggerSystem.getLogger('ReactionsPicker').error('Error on onClose-sendReaction', error, reaction);
    });
    close();
  }

  const { x = 0, y = 0, width = 0 } = frame ?? {};
  const side = ITEM_SHARE_OF_WIDTH * width;
  // A button 44 wide gives emoji of 35.2. With a gap of 4 and seven emoji the column is 4 + 7 ×
  // 39.2 = 278.4 high, so for a button at y = 0 it starts at -278.4. Without a frame, width and
  // side are 0.
  const height = gap + supportedReactions.length * (gap + side);
  // A frame counts from the left in every layout. Where `left` may be taken for the other side, `end` is sure.
  const across = isRightToLeft() ? { end: x } : { start: x };
  const popup = {
    ...across,
    top: y - height,
    width,
    height,
    borderTopEndRadius: width / 2,
    borderTopStartRadius: width / 2,
  };

  return (
    <>
      <Pressable
        accessible={false}
        focusable={false}
        onPress={close}
        style={[popup, styles.popup]}
        testID={ComponentTestIds.REACTIONS_PICKER}
      >
        {supportedReactions.map((option) => (
          <Pressable
            key={option.emoji_code}
            onPress={() => send(option)}
            role="button"
            style={[{ ...square(side), borderRadius: side / 2 }, styles.item]}
          >
            <Emoji icon={option.icon} scale={scale} style={styles.emoji} />
          </Pressable>
        ))}
      </Pressable>
      <Pressable
        aria-label={t('Close reactions')}
        onPress={close}
        role="button"
        style={[{ ...across, ...square(width), top: y }, styles.dimmer]}
      />
    </>
  );
}

/**
 * A component of its own, because useAnimatedStyle is a hook and must not be called in a loop over
 * a list of varying length.
 */
function Emoji({ icon, scale, style }: { icon: string; scale: SharedValue<number>; style: TextStyle }) {
  const scaled = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return <Animated.Text style={[scaled, style]}>{icon}</Animated.Text>;
}

/**
 * The popup's top padding and each item's bottom margin are the gap that the computed height
 * counts, so they must change together. Theme slots come last and override the defaults.
 */
const useStyles = createStyles(({ colors, reactionsPicker: slot, variants }) => ({
  popup: {
    alignItems: 'center',
    backgroundColor: colors.sheetSecondary,
    paddingTop: variants.spacingSizes.xs,
    position: 'absolute',
    ...slot.reactionsPopup,
  },
  item: {
    ...CENTRED,
    backgroundColor: colors.buttonSecondary,
    marginBottom: variants.spacingSizes.xs,
    ...slot.reactionItem,
  },
  emoji: { fontSize: 18.5, ...slot.reactionText },
  dimmer: {
    backgroundColor: colors.sheetSecondary,
    opacity: 0.5,
    position: 'absolute',
    ...slot.reactionsButtonDimmer,
  },
}));
