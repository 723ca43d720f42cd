/*
 * Shows a channel with an extra button that opens the dialog for creating a poll.
 */
import { Button, Channel, MessageComposer, MessageList, useMessageInputContext } from '../../chat';
import { useFakeChannel } from '../fakeChat';

/**
 * Must be rendered inside `Channel`, whose input context it reads. Without an
 * `openPollCreationDialog` there, pressing does nothing.
 */
function Opener() {
  const { openPollCreationDialog, sendMessage } = useMessageInputContext();
  return (
    <Button
      label="Create a poll"
      onPress={() => openPollCreationDialog?.({ sendMessage })}
      type="ghost"
      variant="primary"
    />
  );
}

export default function PollCreation() {
  return (
    <Channel channel={useFakeChannel()} shouldRenderAttachmentPicker={false}>
      <Opener />
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}
