/*
 * Draws the bar above the poll form, with a close button, a title and a submit button that is
 * enabled only while the composer says the poll can be created. Both presses are passed to
 * callbacks from the parent, so nothing is closed or sent here. The bar and the icon inside the
 * button follow the composer through the same hook, which keeps the button's state and the icon's
 * colour in agreement.
 */
import { useCallback, useSyncExternalStore } from 'react';
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { CloseButton } from '../../ui/button/CloseButton';
import type { IconProps } from '../../ui/icons/IconProps';
import { strongText } from '../../ui/textStyles';
import { spreadRow } from '../look';
import { usePollComposer } from './CreatePollContentContext';

interface CreatePollHeaderProps {
  onBackPressHandler: () => void;
  onCreatePollPressHandler: () => void;
}

/**
 * Uses the composer's state only as a signal and reads `canCreatePoll` afresh after each change.
 * React compares the booleans, so a further letter in the question that leaves it at true causes
 * no render.
 */
function useCanCreatePoll(): boolean {
  const pollComposer = usePollComposer();
  // Needs a stable identity: given a new function on each render, React would unsubscribe and
  // subscribe again every time.
  const subscribe = useCallback(
    (onChange: () => void) => pollComposer.state.subscribe(onChange),
    [pollComposer],
  );
  return useSyncExternalStore(subscribe, () => pollComposer.canCreatePoll);
}

/**
 * The button takes a component and not an element, so the icon finds its colour itself. It is
 * declared at module level because a component created during render would be mounted anew each
 * time. Size and stroke follow the spread and override what the button passes.
 */
function SubmitIcon(props: IconProps) {
  const { icons } = useComponentsContext();
  const { textDisabled, textOnAccent } = useTheme().theme.semantics;
  return (
    <icons.Check
      {...props}
      height={18}
      stroke={useCanCreatePoll() ? textOnAccent : textDisabled}
      width={18}
    />
  );
}

export function CreatePollHeader({ onBackPressHandler, onCreatePollPressHandler }: CreatePollHeaderProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const canCreatePoll = useCanCreatePoll();
  return (
    <View style={styles.container}>
      <CloseButton
        accessibilityLabelKey="poll.createPoll.close.accessibilityLabel"
        onPress={onBackPressHandler}
        testID="create-poll-close-button"
      />
      <Text numberOfLines={1} role="heading" style={styles.title}>
        {t('attachmentPicker.poll.label', 'Create Poll')}
      </Text>
      <Button
        accessibilityLabelKey="poll.createPoll.submit.accessibilityLabel"
        disabled={!canCreatePoll}
        iconOnly
        LeadingIcon={SubmitIcon}
        onPress={onCreatePollPressHandler}
        style={styles.submit}
        testID="create-poll-submit-button"
        type="solid"
        variant="primary"
      />
    </View>
  );
}

const useStyles = createStyles(({ poll: { createContent, modalHeader }, semantics }) => ({
  container: {
    ...spreadRow,
    backgroundColor: semantics.backgroundCoreElevation1,
    padding: primitives.spacingMd,
    ...createContent.headerContainer,
  },
  title: { ...strongText, color: semantics.textPrimary, ...modalHeader.title },
  submit: createContent.sendButton,
}));
