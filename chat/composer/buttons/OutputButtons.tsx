import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { ContentView } from '../ContentView';
import {
  useActiveCommand,
  useCompositionFlag,
  useIsCooldownActive,
  useMessageComposerHasSendableData,
} from '../composerState';
import { Zooming } from '../Zooming';
import { EditButton } from './sendButtons';

/** The one button at the end of the input row. */
export function OutputButtons() {
  const slots = useTheme().theme.messageComposer;
  const { CooldownTimer, SendButton } = useComponentsContext();
  const { editing } = useMessageComposerContext();
  const command = useActiveCommand();
  const isCoolingDown = useIsCooldownActive();
  const isEmpty = useCompositionFlag((composer) => composer.compositionIsEmpty);
  const isSendable = useMessageComposerHasSendableData();

  if (editing || command) {
    return (
      <Zooming key="edit-button" style={slots.editButtonContainer}>
        <EditButton disabled={isEmpty} />
      </Zooming>
    );
  }
  if (isCoolingDown) {
    return (
      <Zooming key="cooldown-timer" style={slots.cooldownButtonContainer}>
        <CooldownTimer />
      </Zooming>
    );
  }
  return (
    <Zooming key="send-button" style={slots.sendButtonContainer}>
      <SendButton disabled={!isSendable} />
    </Zooming>
  );
}

export function MessageInputTrailingView() {
  return (
    <ContentView style={useStyles().holder}>
      <OutputButtons />
    </ContentView>
  );
}

const useStyles = createStyles(({ messageComposer }) => ({
  holder: { alignSelf: 'flex-end', padding: primitives.spacingXs, ...messageComposer.outputButtonsContainer },
}));
