import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { excludeCanceledUploadNotifications } from '../../root/notifications/filters';
import { PortalWhileClosingView } from '../../root/overlay/PortalWhileClosingView';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { NETWORK_STRIP_HEIGHT, useConnectionTrouble } from '../overlays/NetworkDownIndicator';
import { FloatingDate, type ScrollStore } from './FloatingDate';
import type { MessageListSettings } from './types';
import { useFloatingComposerHeight } from './useFloatingComposerHeight';

const GAP_ABOVE_COMPOSER = 16;

interface ListCompanionsProps {
  isButtonShown: boolean;
  /** The button's holder stays, so that the button zooms out, and it stands at a height of its own. */
  isFlashList: boolean;
  /** Absent while the unread notice is closed. */
  onCloseUnreadNotice?: () => Promise<void>;
  onScrollToBottom: () => void;
  scroll: ScrollStore;
  settings: MessageListSettings;
  stickyDate?: Date;
}

/** What floats over the list; the later lies over the earlier. */
export function ListCompanions({
  isButtonShown,
  isFlashList,
  onCloseUnreadNotice,
  onScrollToBottom,
  scroll,
  settings,
  stickyDate,
}: ListCompanionsProps) {
  const styles = useStyles();
  const { transitions } = useAnimationsContext();
  const {
    AutoCompleteSuggestionList,
    NetworkDownIndicator,
    NotificationList,
    ScrollToBottomButton,
    UnreadMessagesNotification,
  } = useComponentsContext();
  const composerHeight = useFloatingComposerHeight(settings);
  const belowStrip = useConnectionTrouble() && { marginTop: NETWORK_STRIP_HEIGHT };
  const bottomOffset = composerHeight === undefined ? undefined : composerHeight + GAP_ABOVE_COMPOSER;

  return (
    <>
      <FloatingDate date={stickyDate} scroll={scroll} style={[styles.stickyHeader, belowStrip]} />
      {(isButtonShown || isFlashList) && (
        <Animated.View
          layout={transitions.scrollToBottomButton.layout}
          style={
            isFlashList
              ? [styles.scrollToBottom, { bottom: (composerHeight ?? 0) + primitives.spacingMd }]
              : [{ bottom: (bottomOffset ?? 0) + primitives.spacingMd }, styles.scrollToBottom]
          }
        >
          <ScrollToBottomButton onPress={onScrollToBottom} showNotification={isButtonShown} />
        </Animated.View>
      )}
      <NetworkDownIndicator />
      {onCloseUnreadNotice && (
        <View style={[styles.unreadNotice, belowStrip]}>
          <UnreadMessagesNotification markRead={settings.markRead} onCloseHandler={onCloseUnreadNotice} />
        </View>
      )}
      <Animated.View
        layout={transitions.suggestionList.layout}
        style={[{ bottom: bottomOffset ?? 0 }, styles.suggestions]}
      >
        <PortalWhileClosingView
          portalHostName="overlay-suggestion-list"
          portalName="autocomplete-suggestion-list"
        >
          <AutoCompleteSuggestionList />
        </PortalWhileClosingView>
      </Animated.View>
      <NotificationList
        bottomOffset={bottomOffset}
        filter={settings.pendingUploadsEnabled ? excludeCanceledUploadNotifications : undefined}
      />
    </>
  );
}

const ACROSS_THE_TOP = { end: 0, position: 'absolute', start: 0, top: primitives.spacingMd } as const;

// The two bands are as wide as the list, which must stay touchable beside their pills.
const useStyles = createStyles(({ messageComposer, messageList }) => ({
  scrollToBottom: { end: 16, position: 'absolute', ...messageList.scrollToBottomButtonContainer },
  stickyHeader: { ...ACROSS_THE_TOP, pointerEvents: 'none', ...messageList.stickyHeaderContainer },
  suggestions: {
    maxHeight: '100%',
    position: 'absolute',
    width: '100%',
    ...messageComposer.suggestionsListContainer.container,
  },
  unreadNotice: {
    ...ACROSS_THE_TOP,
    alignItems: 'center',
    pointerEvents: 'box-none',
    ...messageList.unreadMessagesNotificationContainer,
  },
}));
