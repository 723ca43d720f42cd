import { Button, Channel, MessageComposer, MessageList, useMessageInputContext } from '../../chat';
import { ChatHost, useNamedChannel } from './shell/ChatHost';
import type { HostProps } from './shell/signIn';

function NewPollButton() {
  const { openPollCreationDialog, sendMessage } = useMessageInputContext();
  return (
    <Button
      label="New poll"
      onPress={() => openPollCreationDialog?.({ sendMessage })}
      type="ghost"
      variant="primary"
    />
  );
}

function Screen({ params }: HostProps) {
  return (
    <Channel channel={useNamedChannel(params)} shouldRenderAttachmentPicker={false}>
      <NewPollButton />
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}

/** The chat `cid`, with a button that opens the kit's form of a new poll. */
export default function PollMaker(props: HostProps) {
  return (
    <ChatHost {...props}>
      <Screen {...props} />
    </ChatHost>
  );
}
