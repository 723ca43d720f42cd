/*
 * Lays out a row: an avatar beside two lines of text, the upper with title, time and unread count,
 * the lower with the message. `ChannelPreviewView` combines the list's row settings with its props
 * and passes the result to a memoized inner view, which adds presses and focus and leaves the text
 * to `TextColumn`. The avatar and the pieces in the lines come from the components context, so an
 * app can replace each of them. The list's settings also decide on which line the muted and pinned
 * marks stand.
 */
import { memo } from 'react';
import { PixelRatio, Pressable } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import {
  type ChannelsContextValue,
  type MarkPosition,
  useRowSettings,
} from '../../root/contexts/ChannelsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { avatarSizes } from '../../ui/avatar/sizes';
import { Box } from '../../ui/box/Box';
import type { ChannelPreviewStatusProps } from './ChannelPreviewStatus';
import { line } from './look';
import type { ChannelPreviewData } from './useChannelPreviewData';
import { useKeptFocus } from './useKeptFocus';
import { useRowPress } from './useRowPress';

const { radiusLg, spacingMd, spacingSm, spacingXs, spacingXxs } = primitives;
/**
 * The row height below adds up what the styles at the end use: the avatar, the padding of
 * `container` and of `wrapper` above and below it, and this border once, as it is drawn at the
 * bottom only. A change to one of those styles has to be made in the sum too.
 */
const BORDER_WIDTH = 1;

/** The height of a row as long as neither the theme nor the phone's text size changes it. */
export const CHANNEL_ROW_HEIGHT = avatarSizes.xl.height + 2 * (spacingSm + spacingXxs) + BORDER_WIDTH;

type ListSettings = Pick<
  ChannelsContextValue,
  'maxUnreadCount' | 'mutedStatusPosition' | 'onSelect' | 'pinnedStatusPosition'
>;

/**
 * Only `channel` is required. Without the rest the row simply has no marks, and the default pieces
 * draw no time and no badge.
 */
export interface ChannelPreviewViewProps
  extends Partial<ChannelPreviewData & ListSettings>,
    Pick<ChannelPreviewStatusProps, 'formatLatestMessageDate'> {
  channel: ChatChannel;
}

/**
 * Within the row the list settings are no longer optional, as `ChannelPreviewView` fills them in
 * from the context.
 */
type RowProps = ChannelPreviewViewProps & ListSettings;

function TextColumn(props: RowProps) {
  const { channel, formatLatestMessageDate, lastMessage, maxUnreadCount, muted, pinned, unread } = props;
  const styles = useStyles();
  const slots = useComponentsContext();
  // Called once for each of the two places. A mark is drawn only where its own setting matches
  // `position`, so it can't show up twice, and the two marks can stand in different places.
  const marksAt = (position: MarkPosition) => (
    <>
      {muted && props.mutedStatusPosition === position && <slots.ChannelPreviewMutedStatus />}
      {pinned && props.pinnedStatusPosition === position && <slots.ChannelPreviewPinnedStatus />}
    </>
  );

  return (
    <Box style={styles.contentContainer} testID={`channel-preview-content-${channel.id}`}>
      <Box style={styles.upperRow}>
        <Box style={styles.titleContainer}>
          <slots.ChannelPreviewTitle channel={channel} />
          {marksAt('inlineTitle')}
        </Box>
        <Box style={styles.statusContainer}>
          <slots.ChannelPreviewStatus
            channel={channel}
            formatLatestMessageDate={formatLatestMessageDate}
            lastMessage={lastMessage}
          />
          <slots.ChannelPreviewUnreadCount
            channel={channel}
            maxUnreadCount={maxUnreadCount}
            unread={unread}
          />
        </Box>
      </Box>
      <Box style={styles.lowerRow}>
        <slots.ChannelPreviewMessage channel={channel} lastMessage={lastMessage} />
        {marksAt('trailingBottom')}
      </Box>
    </Box>
  );
}

/**
 * The merged settings and props arrive spread out, so `memo` compares them one by one. A new
 * settings object with the same values in it doesn't redraw the row.
 */
const ChannelPreviewViewWithContext = memo(function ChannelPreviewViewWithContext(props: RowProps) {
  const styles = useStyles();
  const { ChannelPreviewAvatar } = useComponentsContext();
  // `selects` is asked while the button draws its pressed state: the highlight needs a true answer
  // as well as the press itself.
  const { pressProps, selects } = useRowPress(props.channel, props.onSelect);
  return (
    <Box style={styles.wrapper}>
      <Pressable
        {...pressProps}
        ref={useKeptFocus(props.channel)}
        style={({ pressed }) => [pressed && selects() && styles.pressed, styles.container]}
        testID="channel-preview-button"
      >
        <ChannelPreviewAvatar channel={props.channel} size="xl" />
        <TextColumn {...props} />
      </Pressable>
    </Box>
  );
});

export function ChannelPreviewView(props: ChannelPreviewViewProps) {
  // `swipeActionsEnabled` matters only to the wrapper around the row, so it is taken out before
  // the settings are passed down.
  const { swipeActionsEnabled: _, ...settings } = useRowSettings();
  return <ChannelPreviewViewWithContext {...withInputs(settings, props)} />;
}

ChannelPreviewView.displayName = 'ChannelPreviewView{channelPreview}';

/** From this width on a name has room beside the time and the count. */
export const ONE_LINE_WIDTH = 320;
/**
 * Multiplied by the phone's text scale in `titleContainer`: at a scale of 1.5 the title claims at
 * least 96. Where the time and the count don't fit beside that, `flexWrap` moves them to a line of
 * their own.
 */
const LEAST_TITLE_WIDTH = 64;

// The badge's height: without it the two lines would shift whenever a chat is read.
const UPPER_ROW_HEIGHT = 24;

/**
 * Each theme entry is spread last and so can override the values before it. `pressed` has no such
 * entry.
 */
const useStyles = createStyles(({ channelPreview, semantics }) => ({
  container: {
    ...line,
    borderRadius: radiusLg,
    gap: spacingMd,
    padding: spacingSm,
    ...channelPreview.container,
  },
  contentContainer: { flex: 1, gap: spacingXxs, ...channelPreview.contentContainer },
  lowerRow: { ...line, justifyContent: 'space-between', ...channelPreview.lowerRow },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  statusContainer: { ...line, gap: spacingXs, ...channelPreview.statusContainer },
  titleContainer: {
    ...line,
    flex: 1,
    // No `flexBasis`: a phone counts that of the only view that stretches as nothing.
    minWidth: LEAST_TITLE_WIDTH * PixelRatio.getFontScale(),
    ...channelPreview.titleContainer,
  },
  upperRow: {
    ...line,
    columnGap: spacingMd,
    // On a zoomed page, or a phone with large text, the time goes under the name, which it would leave no room.
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    minHeight: UPPER_ROW_HEIGHT,
    ...channelPreview.upperRow,
  },
  wrapper: {
    // A row that moves to the top passes over the others.
    backgroundColor: semantics.backgroundCoreApp,
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: BORDER_WIDTH,
    padding: spacingXxs,
    ...channelPreview.wrapper,
  },
}));
