/*
 * Draws the round, outlined button that stops an AI's answer. It holds no state and knows nothing
 * of the channel: the caller decides when it is shown and passes what a press does.
 */
import { Pressable } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { buttonSizes } from '../../ui/button/buttonSizes';
import { round, square } from '../../ui/shapes';

export interface StopMessageStreamingButtonProps {
  /**
   * Without it the button is still drawn, but a press does nothing.
   */
  onPress?: () => void;
}

export function StopMessageStreamingButton({ onPress }: StopMessageStreamingButtonProps) {
  const { messageComposer, semantics } = useTheme().theme;
  // Comes from the component registry, so an app can swap the icon without replacing the button.
  const { Stop } = useComponentsContext().icons;
  // `hitSlop` lets touches count up to 15 points outside the circle. The theme's icon props come
  // last and may override the fill and the size of 24.
  return (
    <Pressable
      aria-label={useA11yLabel('messageInput.stopAnswer.accessibilityLabel')}
      hitSlop={15}
      onPress={onPress}
      role="button"
      style={useStyles().button}
      testID="more-options-button"
    >
      <Stop fill={semantics.accentPrimary} size={24} {...messageComposer.stopMessageStreamingIcon} />
    </Pressable>
  );
}

StopMessageStreamingButton.displayName = 'StopMessageStreamingButton{messageComposer}';

const useStyles = createStyles(({ messageComposer, semantics }) => ({
  // As large as the send button whose place it takes, so that the row keeps its height.
  button: {
    ...round,
    ...square(buttonSizes.sm.height),
    borderColor: semantics.accentPrimary,
    borderWidth: 1,
    ...messageComposer.stopMessageStreamingButton,
  },
}));
