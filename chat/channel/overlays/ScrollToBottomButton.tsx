import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { textBox } from '../../../platform';
import { transitions } from '../../root/animations/transitions';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { primitives } from '../../theme/tokens/primitives';
import { BadgeNotification } from '../../ui/badges/BadgeNotification';
import { Button } from '../../ui/button/Button';
import { useOwnUnreadCount } from '../useOwnUnreadCount';

export const SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY = 'messageList.scrollToBottom.accessibilityLabel';
export const SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY =
  'messageList.scrollToBottom.withCount.accessibilityLabel';

export interface ScrollToBottomButtonProps {
  onPress?: () => unknown;
  /** With false the button zooms out. */
  showNotification?: boolean;
}

export function ScrollToBottomButton({ onPress, showNotification = true }: ScrollToBottomButtonProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { channel } = useChannelContext();
  const { thread } = useThreadContext();
  const count = useOwnUnreadCount(showNotification && !thread ? channel : undefined);
  if (!showNotification) return null;

  return (
    <Animated.View entering={transitions.zoomIn200} exiting={transitions.zoomOut200} style={styles.box}>
      {/* It goes as soon as the list is there, and would take the focus with it. */}
      <View style={styles.button} {...textBox.keepsFocus}>
        <Button
          accessibilityLabelKey={
            count
              ? SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY
              : SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY
          }
          accessibilityLabelParams={count ? { count } : undefined}
          iconOnly
          LeadingIcon={icons.Down}
          onPress={() => onPress?.()}
          size="md"
          testID="scroll-to-bottom-button"
          type="outline"
          variant="secondary"
        />
      </View>
      <View aria-hidden style={styles.badge} testID="scroll-to-bottom-button-unread-count">
        {count ? <BadgeNotification count={count} size="xs" testID="unread-count" type="primary" /> : null}
      </View>
    </Animated.View>
  );
}

ScrollToBottomButton.displayName = 'ScrollToBottomButton{messageList{scrollToBottomButton}}';

const useStyles = createStyles(({ semantics }) => ({
  badge: { end: 0, pointerEvents: 'none', position: 'absolute', top: 0 },
  box: { padding: primitives.spacingXxs },
  button: {
    ...shadowOf(primitives.lightElevation1),
    backgroundColor: semantics.backgroundCoreElevation1,
    borderRadius: primitives.radiusMax,
  },
}));
