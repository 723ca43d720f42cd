import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { createStyles } from '../../theme/createStyles';
import { useHorizontalInsets } from '../../ui/useHorizontalInsets';
import { usePickerSheet } from './usePickerSheet';

// A shut sheet keeps its pane, where neither a screen reader nor the Tab key may find it.
const OUT_OF_REACH = { 'aria-hidden': true, inert: true };

/** The sheet under the composer: a bar with the kinds of attachment, and the pane of the chosen kind. */
export function AttachmentPicker() {
  const styles = useStyles();
  const horizontalInsets = useHorizontalInsets();
  const { AttachmentPickerContent, AttachmentPickerSelectionBar } = useComponentsContext();
  const settings = useAttachmentPickerContext();
  const { isOpen, position, wasOpened } = usePickerSheet();
  const [barHeight, setBarHeight] = useState(settings.attachmentSelectionBarHeight);

  // It fills the room that the composer keeps free. The bottom inset lies under the channel's screen.
  const tallest = Math.min(
    settings.attachmentPickerBottomSheetHeight,
    useWindowDimensions().height - settings.topInset,
  );
  const height = Math.max(barHeight, tallest - settings.bottomInset);
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: -position.get() * height }] }));
  if (!wasOpened) return null;

  return (
    <View style={[styles.frame, { height }, !isOpen && styles.shut]} {...(!isOpen && OUT_OF_REACH)}>
      <Animated.View style={[styles.sheet, horizontalInsets, slide]} testID="attachment-picker">
        <View onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}>
          <AttachmentPickerSelectionBar />
        </View>
        {!settings.disableAttachmentPicker && <AttachmentPickerContent height={height - barHeight} />}
      </Animated.View>
    </View>
  );
}

AttachmentPicker.displayName = 'AttachmentPicker';

const useStyles = createStyles(({ semantics }) => ({
  frame: { bottom: 0, end: 0, overflow: 'hidden', position: 'absolute', start: 0 },
  sheet: { backgroundColor: semantics.backgroundCoreElevation1, flex: 1 },
  shut: { pointerEvents: 'none' },
}));
