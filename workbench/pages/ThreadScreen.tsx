/*
 * Shows a single thread with its replies and a composer.
 */
import { MessageComposer, MessageList, Thread } from '../../chat';
import { useFakeChannel, useFakeChat } from '../fakeChat';
import { addFakeThreads } from '../fakeThreads';

export default function ThreadScreen() {
  const { client, service } = useFakeChat();
  // `addFakeThreads` returns the id of the parent message. The service's record of it is hydrated
  // below before the thread is made from it.
  const parent = service.message(addFakeThreads(service));
  const channel = useFakeChannel();
  return (
    <Thread
      shouldRenderAttachmentPicker={false}
      thread={client.threads.ensure({ channel, parentMessage: client.hydrator.message(parent) })}
    >
      <MessageList />
      <MessageComposer />
    </Thread>
  );
}
