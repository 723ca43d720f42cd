import { type PropsWithChildren, useCallback, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { transitions } from '../root/animations/transitions';
import { useComponentsContext } from '../root/components/ComponentsContext';
import {
  useMessageComposerAPIContext,
  useMessageComposerContext,
} from '../root/contexts/MessageComposerContext';
import { useStateStore } from '../root/useStateStore';
import { createStyles } from '../theme/createStyles';
import { primitives } from '../theme/tokens/primitives';
import { ContentView } from './ContentView';
import { useHasAttachments, useHasLinkPreviews } from './composerState';
import { exits } from './exits';
import { LinkPreviewList } from './LinkPreviewList';
import { idleRecordingStateSelector, useRecorderState } from './recording/recorderState';
import { messageComposerStateStoreSelector } from './reply/Reply';

const FADING = { entering: transitions.fadeIn200, exiting: exits.fade };

/** With many attachments it scrolls, or the text box below it would leave the screen. What was added last shows. */
function Scroller({ children }: PropsWithChildren) {
  const scroller = useRef<ScrollView>(null);
  const contentHeight = useRef(0);
  function followGrowth(_width: number, height: number) {
    if (height > contentHeight.current) scroller.current?.scrollToEnd({ animated: false });
    contentHeight.current = height;
  }
  return (
    <ScrollView
      keyboardShouldPersistTaps="always"
      onContentSizeChange={followGrowth}
      ref={scroller}
      style={scrollerStyles.scroller}
    >
      {children}
    </ScrollView>
  );
}

/** The upper part of the input box: what is edited or quoted, the attachments, and the card of a link. */
export function MessageInputHeaderView() {
  const styles = useStyles();
  const { AttachmentUploadPreviewList, Reply } = useComponentsContext();
  const { editing, messageComposer } = useMessageComposerContext();
  const { clearEditingState, setQuotedMessage } = useMessageComposerAPIContext();
  // An app's own `Reply` may hand on its press, which would be quoted in place of the message.
  const dropQuote = useCallback(() => setQuotedMessage(), [setQuotedMessage]);
  const { quotedMessage } = useStateStore(messageComposer.state, messageComposerStateStoreSelector);
  const hasAttachments = useHasAttachments();
  const hasLinkPreviews = useHasLinkPreviews();
  const hasContent = hasAttachments || hasLinkPreviews || Boolean(editing ?? quotedMessage);
  const { isRecordingStateIdle } = useRecorderState(idleRecordingStateSelector);

  if (!isRecordingStateIdle) return null;
  const content = (
    <ContentView style={[hasContent && styles.filled, styles.column]}>
      {editing && (
        <Animated.View {...FADING}>
          <Reply mode="edit" onDismiss={clearEditingState} quotedMessage={editing} />
        </Animated.View>
      )}
      {quotedMessage && !editing && (
        <Animated.View {...FADING}>
          <Reply mode="reply" onDismiss={dropQuote} quotedMessage={quotedMessage} />
        </Animated.View>
      )}
      <AttachmentUploadPreviewList />
      <LinkPreviewList />
    </ContentView>
  );
  return hasContent ? <Scroller>{content}</Scroller> : content;
}

const scrollerStyles = StyleSheet.create({
  scroller: {
    flexGrow: 0,
    // All of it gives way before the text below does.
    flexShrink: 1000,
    // Enough for a quote, a row of photos and the card of a link.
    maxHeight: 240,
  },
});

const useStyles = createStyles(({ messageComposer }) => ({
  filled: { paddingTop: primitives.spacingXs },
  column: {
    gap: primitives.spacingXxs,
    overflow: 'hidden',
    paddingHorizontal: primitives.spacingXs,
    ...messageComposer.contentContainer,
  },
}));
