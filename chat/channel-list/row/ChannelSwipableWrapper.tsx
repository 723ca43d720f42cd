/*
 * Makes a row swipeable and supplies the buttons that a swipe uncovers: one that opens the
 * channel's sheet, then the channel's action items. The buttons are a component of their own,
 * drawn through `renderRightActions`, and they find the sheet through the context.
 * `ChannelSwipableWrapper` therefore puts a sheet provider around the row when there is none above
 * it.
 */
import { type PropsWithChildren, useMemo } from 'react';
import type { ColorValue } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import type { IconComponent } from '../../ui/icons/IconProps';
import { centred } from '../../ui/shapes';
import { RightActions, type SwipeActionItem } from '../../ui/swipe/RightActions';
import { type SwipableProps, SwipableWrapper } from '../../ui/swipe/SwipableWrapper';
import { useSwipeRegistryContext } from '../../ui/swipe/SwipeRegistryContext';
import {
  ChannelSheetProvider,
  type SheetRequest,
  useListActionItems,
  useOpenChannelSheet,
} from '../sheet/ChannelSheetProvider';

/**
 * `leaveOut` is missing because it isn't the caller's choice: the buttons ask for items without
 * `'sheet'`, and the sheet is opened without `'swipe'`.
 */
type Subject = Omit<SheetRequest, 'leaveOut'>;

export interface ChannelSwipableWrapperProps extends PropsWithChildren<Subject> {
  /** Laid over the row's own; a `renderRightActions` replaces all the buttons. */
  swipableProps?: SwipableProps;
}

function OpenChannelDetailsButton() {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return <icons.MenuPointHorizontal stroke={semantics.textPrimary} />;
}

/**
 * Returns a component and not an element, as `Content` expects. Each call makes a new component
 * type, which React would mount afresh, so it is called inside the memo below and not on each
 * draw.
 */
const tinted = (Icon: IconComponent, color: ColorValue) => () => <Icon fill={color} stroke={color} />;

/** Mounted only while the row is uncovered, so a row at rest builds no action items and follows none of their state. */
function SwipeButtons({ translation, ...subject }: Subject & { translation: SharedValue<number> }) {
  const styles = useStyles();
  const { textOnAccent } = useTheme().theme.semantics;
  const registry = useSwipeRegistryContext();
  const openSheet = useOpenChannelSheet();
  const sheetLabel = useA11yLabel('channelPreview.actions.accessibilityLabel');
  const items = useListActionItems({ ...subject, leaveOut: 'sheet' });

  // Holds only as long as `items` stays the same array; a new one rebuilds the buttons and
  // remounts their icons.
  const itemButtons = useMemo(
    () =>
      items.map(
        ({ action, Icon, id, label }): SwipeActionItem => ({
          // The action starts first and is not awaited, so the rows close without waiting for its
          // result. Without a registry the action still runs, but nothing is closed.
          action: () => {
            action();
            registry?.closeAll();
          },
          Content: tinted(Icon, textOnAccent),
          contentContainerStyle: styles.itemButton,
          id,
          label,
        }),
      ),
    [items, registry, styles, textOnAccent],
  );
  // Unlike the item buttons, this one doesn't call `closeAll`. Without a sheet in the context its
  // press does nothing.
  const sheetButton = {
    action: () => openSheet?.({ ...subject, leaveOut: 'swipe' }),
    Content: OpenChannelDetailsButton,
    contentContainerStyle: styles.sheetButton,
    id: 'openSheet',
    label: sheetLabel,
  };

  return <RightActions items={[sheetButton, ...itemButtons]} translation={translation} />;
}

export function ChannelSwipableWrapper({
  children,
  swipableProps = {},
  ...subject
}: ChannelSwipableWrapperProps) {
  const own: SwipableProps = {
    renderRightActions: (_progress, translation) => <SwipeButtons {...subject} translation={translation} />,
  };
  // The provider, where one is needed, has to enclose the whole row: `SwipeButtons` is drawn
  // somewhere inside `SwipableWrapper` and reads the sheet from the context there.
  const row = (
    <SwipableWrapper swipableProps={withInputs(own, swipableProps)} swipeableId={subject.channel.cid}>
      {children}
    </SwipableWrapper>
  );
  // A row outside a `ChannelList` has nobody to share a sheet with.
  return useOpenChannelSheet() ? row : <ChannelSheetProvider>{row}</ChannelSheetProvider>;
}

const useStyles = createStyles(({ semantics }) => ({
  itemButton: { ...centred, backgroundColor: semantics.accentPrimary, flex: 1 },
  sheetButton: { ...centred, backgroundColor: semantics.backgroundCoreSurfaceDefault, flex: 1 },
}));
