import type { ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposerContext } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import { withInputs } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { ContentView } from '../ContentView';
import {
  useActiveCommand,
  useCompositionFlag,
  useHasAttachments,
  useIsCooldownActive,
  useMessageComposerHasSendableData,
} from '../composerState';
import { Zooming } from '../Zooming';
import { EditButton } from './sendButtons';

type RecordingSettings = Pick<
  MessageInputSettings,
  | 'asyncMessagesLockDistance'
  | 'asyncMessagesMinimumPressDuration'
  | 'asyncMessagesSlideToCancelDistance'
  | 'audioRecordingEnabled'
  | 'audioRecordingSendOnComplete'
>;

export interface OutputButtonsProps extends Partial<RecordingSettings> {
  channel?: ChatChannel;
  cooldownIsActive?: boolean;
  hasAttachments?: boolean;
}

/** The one button at the end of the input row. */
export function OutputButtons(props: OutputButtonsProps) {
  const context = {
    ...useMessageInputContext(),
    channel: useMessageComposerContext().channel,
    cooldownIsActive: useIsCooldownActive(),
    hasAttachments: useHasAttachments(),
  };
  return <OutputButtonsWithContext {...withInputs(context, props)} />;
}

export function OutputButtonsWithContext({ cooldownIsActive }: OutputButtonsProps) {
  const slots = useTheme().theme.messageComposer;
  const { CooldownTimer, SendButton } = useComponentsContext();
  const { editing } = useMessageComposerContext();
  const command = useActiveCommand();
  const isEmpty = useCompositionFlag((composer) => composer.compositionIsEmpty);
  const isSendable = useMessageComposerHasSendableData();

  if (editing || command) {
    return (
      <Zooming key="edit-button" style={slots.editButtonContainer}>
        <EditButton disabled={isEmpty} />
      </Zooming>
    );
  }
  if (cooldownIsActive) {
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
