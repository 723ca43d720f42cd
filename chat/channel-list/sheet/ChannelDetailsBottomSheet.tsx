/*
 * Fills the sheet of a chat's actions with a header, taken from the components context, and a list
 * with one pressable row for each action item. A press runs the item's action, closes the sheet
 * around it and shuts the rows that are swiped open. The theme's own styles are spread last, so
 * they win over the defaults here.
 */
import { type FlatListProps, Pressable, Text } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { given } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { useSwipeRegistryContext } from '../../ui/swipe/SwipeRegistryContext';
import { bodyText } from '../../ui/textStyles';
import type { ChannelActionItem } from '../actions/items';

export function ChannelActionItemView({ item }: { item: ChannelActionItem }) {
  const styles = useStyles();
  const { accentError, textSecondary } = useTheme().theme.semantics;
  const { close } = useBottomSheetContext();
  const registry = useSwipeRegistryContext();
  // Any other type is drawn as destructive, icon and label alike.
  const isStandard = item.type === 'standard';
  // What the action returns is not awaited, so the sheet can be closing while a request still
  // runs.
  const onPress = () => {
    item.action();
    close();
    registry?.closeAll();
  };

  return (
    <Pressable
      onPress={onPress}
      role="button"
      style={({ pressed }) => [pressed && styles.pressed, styles.item]}
    >
      <item.Icon stroke={isStandard ? textSecondary : accentError} />
      <Text style={isStandard ? styles.standardText : styles.destructiveText}>{item.label}</Text>
    </Pressable>
  );
}

export interface ChannelDetailsBottomSheetProps {
  /**
   * Spread after the sheet's own list props, so a `contentContainerStyle` given here replaces the
   * default as a whole and is not merged with it.
   */
  additionalFlatListProps?: Partial<FlatListProps<ChannelActionItem>>;
  channel: ChatChannel;
  items: ChannelActionItem[];
}

/**
 * Kept outside the component so that the list gets the same function on every render.
 */
const renderItem = ({ item }: { item: ChannelActionItem }) => <ChannelActionItemView item={item} />;

export function ChannelDetailsBottomSheet({
  additionalFlatListProps,
  channel,
  items,
}: ChannelDetailsBottomSheetProps) {
  const styles = useStyles();
  const { ChannelDetailsHeader } = useComponentsContext();
  return (
    <>
      <ChannelDetailsHeader channel={channel} />
      <DravelBottomSheetModalFlatList
        contentContainerStyle={styles.content}
        data={items}
        renderItem={renderItem}
        {...given(additionalFlatListProps)}
      />
    </>
  );
}

const useStyles = createStyles(({ channelDetailsMenu: { contentContainer, item }, semantics }) => ({
  content: { backgroundColor: semantics.backgroundCoreElevation1, flexGrow: 1, ...contentContainer },
  destructiveText: { ...bodyText, color: semantics.accentError, ...item.destructiveText },
  item: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingXs,
    padding: primitives.spacingSm,
    ...item.container,
  },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  standardText: { ...bodyText, color: semantics.textPrimary, ...item.standardText },
}));
