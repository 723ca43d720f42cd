/*
 * Shows a whole channel, with the message list above the composer and no attachment picker.
 */
import { Channel, MessageComposer, MessageList } from '../../chat';
import { useFakeChannel } from '../fakeChat';

export default function Conversation() {
  return (
    <Channel channel={useFakeChannel()} shouldRenderAttachmentPicker={false}>
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}
