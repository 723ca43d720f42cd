import { useMemo } from 'react';
import { type FlatListProps, useWindowDimensions } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { defaultTheme } from '../../theme/defaultTheme';
import { useTheme } from '../../theme/ThemeContext';
import { uiSlots } from '../../ui/slots';
import { CHANNEL_ROW_HEIGHT, ONE_LINE_WIDTH } from '../row/ChannelPreviewView';
import { channelListSlots } from '../slots';

const getItemLayout = (_channels: unknown, index: number) => ({
  index,
  length: CHANNEL_ROW_HEIGHT,
  offset: CHANNEL_ROW_HEIGHT * index,
});

const OWN_PIECES = { ...uiSlots, ...channelListSlots };

// Not `ChannelPreviewMessage`: apps wrap it to hide messages, and one that adds lines unsets `getItemLayout`.
const PIECES_THAT_SET_HEIGHTS = [
  'ChannelPreview',
  'ChannelPreviewAvatar',
  'ChannelPreviewLastMessage',
  'ChannelPreviewMessageDeliveryStatus',
  'ChannelPreviewMutedStatus',
  'ChannelPreviewPinnedStatus',
  'ChannelPreviewStatus',
  'ChannelPreviewTitle',
  'ChannelPreviewTypingIndicator',
  'ChannelPreviewUnreadCount',
  'ListHeaderComponent',
] as const;

type ListProps = Partial<FlatListProps<ChatChannel>>;

const PROPS_THAT_SET_HEIGHTS = [
  'CellRendererComponent',
  'contentContainerStyle',
  'getItemLayout',
  'ItemSeparatorComponent',
  'ListHeaderComponent',
  'numColumns',
  'renderItem',
] as const;

/** Whether the theme says anything of a row, other than a colour, that the kit's own does not. */
const changesLayout = (slots: object, usual: object = {}): boolean =>
  Object.entries(slots).some(([name, value]) => {
    const usualValue = Reflect.get(usual, name);
    if (value && typeof value === 'object') return changesLayout(value, usualValue);
    return value !== usualValue && !/color$|^fill$|^stroke$/i.test(name);
  });

/** Rows are measured only where something may have changed their height. */
function useHasKnownRowHeight(own: ListProps) {
  const { fontScale, width } = useWindowDimensions();
  const { channelListView, channelPreview } = useTheme().theme;
  const { gap, rowGap } = channelListView.flatListContent;
  const pieces = useComponentsContext();
  const isRebuilt =
    PIECES_THAT_SET_HEIGHTS.some((name) => pieces[name] !== OWN_PIECES[name]) ||
    PROPS_THAT_SET_HEIGHTS.some((name) => name in own);
  const isRestyled = useMemo(
    () => changesLayout(channelPreview, defaultTheme.channelPreview),
    [channelPreview],
  );
  return fontScale <= 1 && width >= ONE_LINE_WIDTH && !isRebuilt && !isRestyled && !gap && !rowGap;
}

/** How many rows the list holds and draws at a time: few, so that no frame of a fling takes long. */
export function useRowWindow(own: ListProps) {
  const hasKnownRowHeight = useHasKnownRowHeight(own);
  const { height } = useWindowDimensions();
  return {
    getItemLayout: hasKnownRowHeight ? getItemLayout : undefined,
    initialNumToRender: Math.ceil(height / CHANNEL_ROW_HEIGHT),
    maxToRenderPerBatch: 2,
    // Without it the list wraps `renderItem` anew at each draw, which redraws every cell.
    strictMode: true,
    updateCellsBatchingPeriod: 16,
    windowSize: 5,
  };
}
