import { useState } from 'react';
import { ScrollView, useColorScheme, View } from 'react-native';
import { BUTTON_BAR_ROLE } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { scheduleActionOnClose } from '../../root/overlay/overlayStore';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { primitives } from '../../theme/tokens/primitives';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import { Button } from '../../ui/button/Button';
import { centred } from '../../ui/shapes';
import { useMaxItemWidth } from '../layer/useOverlayBounds';
import { EmojiPickerList, REACTION_SHEET_HEIGHT } from './EmojiPickerList';
import { useMessageOwnReactions } from './ownReactions';
import { ReactionButton } from './ReactionButton';

interface ChoiceProps {
  onSelectReaction: (type: string) => void;
}

export function MessageReactionPickerList({ onSelectReaction }: ChoiceProps) {
  const styles = useStyles();
  const { supportedReactions } = useMessagesContext();
  const ownTypes = useMessageOwnReactions();
  return (
    <ScrollView contentContainerStyle={styles.row} horizontal showsHorizontalScrollIndicator={false}>
      {supportedReactions
        ?.filter(({ isMain }) => isMain)
        .map(({ Icon, type }) => (
          <ReactionButton
            Icon={Icon}
            key={type}
            onPress={onSelectReaction}
            selected={ownTypes.includes(type)}
            type={type}
          />
        ))}
    </ScrollView>
  );
}

export function EmojiViewerButton({ onSelectReaction }: ChoiceProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const [isOpen, setIsOpen] = useState(false);

  const open = () => {
    NativeHandlers.triggerHaptic?.('impactLight');
    setIsOpen(true);
  };
  const choose = (type: string) => {
    setIsOpen(false);
    onSelectReaction(type);
  };

  return (
    <View style={styles.more}>
      <Button
        accessibilityLabelKey="messageMenu.reactionPicker.moreReactions.accessibilityLabel"
        iconOnly
        LeadingIcon={icons.Plus}
        onPress={open}
        size="sm"
        testID="more-reactions-button"
        type="outline"
        variant="secondary"
      />
      <BottomSheetModal
        accessibilityLabelKey="messageMenu.reactionPicker.moreReactions.accessibilityLabel"
        height={REACTION_SHEET_HEIGHT}
        lazy
        onClose={() => setIsOpen(false)}
        visible={isOpen}
      >
        <EmojiPickerList onSelectReaction={choose} />
      </BottomSheetModal>
    </View>
  );
}

export interface MessageReactionPickerProps {
  dismissOverlay: () => void;
  /** Runs once the overlay has closed. */
  handleReaction?: (type: string) => unknown;
}

/** The bar of quick reactions above a lifted message. */
export function MessageReactionPicker({ dismissOverlay, handleReaction }: MessageReactionPickerProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { sendReaction } = useOwnCapabilitiesContext();
  const shadow = shadowOf(
    useColorScheme() === 'dark' ? primitives.darkElevation3 : primitives.lightElevation3,
  );
  const maxWidth = useMaxItemWidth();
  if (!sendReaction) return null;

  const choose = (type: string) => {
    NativeHandlers.triggerHaptic?.('impactLight');
    dismissOverlay();
    if (handleReaction) scheduleActionOnClose(() => handleReaction(type));
  };

  return (
    <View
      aria-label={t(
        'messageMenu.reactionPicker.accessibilityLabel',
        'Reaction Selector on long pressing message',
      )}
      role={BUTTON_BAR_ROLE}
      style={[shadow, { maxWidth }, styles.bar]}
    >
      <MessageReactionPickerList onSelectReaction={choose} />
      <EmojiViewerButton onSelectReaction={choose} />
    </View>
  );
}

const useStyles = createStyles(({ messageMenu: { reactionPicker }, semantics }) => ({
  bar: {
    alignSelf: 'stretch',
    backgroundColor: semantics.backgroundCoreElevation2,
    borderRadius: primitives.radius4xl,
    flexDirection: 'row',
    marginVertical: primitives.spacingXs,
    ...reactionPicker.container,
  },
  more: { ...centred, paddingHorizontal: primitives.spacingXs, ...reactionPicker.emojiViewerButton },
  row: {
    flexGrow: 1,
    gap: primitives.spacingXxxs,
    justifyContent: 'space-around',
    paddingStart: primitives.spacingXxs,
    paddingVertical: primitives.spacingXxs,
    ...reactionPicker.contentContainer,
  },
}));
