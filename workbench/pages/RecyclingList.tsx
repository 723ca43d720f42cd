/*
 * Shows the long chat in the recycling `MessageFlashList` instead of the usual list, suspending
 * until its channel is open.
 */
import { use } from 'react';
import { Channel, MessageComposer, MessageFlashList } from '../../chat';
import { useFakeChat } from '../fakeChat';
import { addLongChat } from '../longChat';

export default function RecyclingList() {
  const { open, service } = useFakeChat();
  const channel = use(open(addLongChat(service)));
  return (
    <Channel channel={channel} shouldRenderAttachmentPicker={false}>
      <MessageFlashList />
      <MessageComposer />
    </Channel>
  );
}
