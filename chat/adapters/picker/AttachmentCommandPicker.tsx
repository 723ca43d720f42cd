/*
 * Lists the commands of the composer's channel and sets the tapped one on the text composer. The
 * list comes from a search source, which is searched with an empty text from a subscription to the
 * channel's configuration. `disableAttachmentPicker` decides which row is drawn: one moves the
 * focus to the input box at once, the other closes its bottom sheet first and moves the focus as
 * it unmounts. Both go through the same check before the command is set.
 */
import { useEffect, useMemo, useRef } from 'react';
import { FlatList, Pressable, Text } from 'react-native';
import { type Command, CommandSearchSource, type SearchSourceState } from '../../../clients/chat';
import { CommandSuggestionItem } from '../../composer/suggestions/CommandSuggestionItem';
import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';

export interface AttachmentCommandPickerItemProps {
  item: Command;
}

export function AttachmentCommandPickerItemUI({
  item,
  onPress,
}: AttachmentCommandPickerItemProps & { onPress: () => void }) {
  const styles = useStyles();
  return (
    <Pressable
      onPress={onPress}
      role="button"
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <CommandSuggestionItem {...item} />
    </Pressable>
  );
}

/** A command that cannot be used now is not set, and the user is told why. */
function useChooseCommand(command: Command, onChosen: () => void) {
  const composer = useMessageComposer();
  return () => {
    // The return comes before `setCommand` and `onChosen`, so a refused command changes neither
    // the text composer nor the focus.
    if (composer.client.notifyCommandDisabled(composer, command)) return;
    composer.textComposer.setCommand(command);
    onChosen();
  };
}

/** A row in the picker's pane. The keyboard that it calls up shuts the picker. */
export function AttachmentCommandPickerItem({ item }: AttachmentCommandPickerItemProps) {
  const { inputBoxRef } = useMessageInputContext();
  const choose = useChooseCommand(item, () => inputBoxRef.current?.focus());
  return <AttachmentCommandPickerItemUI item={item} onPress={choose} />;
}

/** A row in the commands button's own sheet. */
export function AttachmentCommandNativePickerItem({ item }: AttachmentCommandPickerItemProps) {
  const { inputBoxRef } = useMessageInputContext();
  const { close } = useBottomSheetContext();
  // A ref, because the cleanup below must read the value at unmount, not the one from the render
  // that made it. It stays false when the sheet goes without a choice, and the input box is then
  // left alone.
  const wasChosen = useRef(false);
  const choose = useChooseCommand(item, () => {
    wasChosen.current = true;
    close();
  });

  // The sheet holds the focus for as long as it is mounted, and hands it back to its button as it goes.
  useEffect(
    () => () => {
      // Without the timeout the sheet's hand-back could come after this call and take the focus
      // from the input box again.
      if (wasChosen.current) setTimeout(() => inputBoxRef.current?.focus());
    },
    [inputBoxRef],
  );
  return <AttachmentCommandPickerItemUI item={item} onPress={choose} />;
}

/**
 * Both selectors stand outside the hook, so they are the same functions on every render.
 */
const selectCommands = ({ availableCommands }: { availableCommands: Command[] }) => ({ availableCommands });
const selectItems = ({ items }: SearchSourceState<Command>) => ({ items });

function useCommands() {
  const { channel } = useMessageComposer();
  // Another channel gets a source of its own, and the effect below then drops the old subscription
  // and makes a new one.
  const source = useMemo(() => new CommandSearchSource(channel), [channel]);
  useEffect(
    () => channel.configState.subscribeWithSelector(selectCommands, () => void source.search('')),
    [channel, source],
  );
  return useStateStore(source.state, selectItems).items;
}

export function AttachmentCommandPicker() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { disableAttachmentPicker } = useAttachmentPickerContext();
  // The native row needs `close` from the bottom sheet's context, which the row in the pane does
  // without.
  const Item = disableAttachmentPicker ? AttachmentCommandNativePickerItem : AttachmentCommandPickerItem;
  return (
    <>
      <Text role="heading" style={styles.title}>
        {t('attachmentPicker.commands.title', 'Instant Commands')}
      </Text>
      <FlatList
        contentContainerStyle={styles.list}
        data={useCommands()}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <Item item={item} />}
        showsVerticalScrollIndicator={false}
      />
    </>
  );
}

/**
 * In `title` the theme's `commandsTitle` is spread last, so it wins over the tokens before it.
 */
const useStyles = createStyles(({ attachmentPicker, semantics }) => ({
  list: { flexGrow: 1, paddingHorizontal: primitives.spacingXxs },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  row: { borderRadius: primitives.radiusSm },
  title: {
    ...strongText,
    color: semantics.textPrimary,
    paddingBottom: primitives.spacingXs,
    paddingHorizontal: primitives.spacingMd,
    ...attachmentPicker.commandsTitle,
  },
}));
