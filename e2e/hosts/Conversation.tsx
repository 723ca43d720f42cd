import { Channel, MessageComposer, MessageList } from '../../chat';
import { ChatHost, useNamedChannel } from './shell/ChatHost';
import type { HostProps } from './shell/signIn';

function Screen({ params }: HostProps) {
  return (
    <Channel channel={useNamedChannel(params)}>
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}

/** The chat `cid` with all the kit's defaults. */
export default function Conversation(props: HostProps) {
  return (
    <ChatHost {...props}>
      <Screen {...props} />
    </ChatHost>
  );
}
