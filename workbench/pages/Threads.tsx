/*
 * Shows the thread list filled, loading and empty, with a button that starts another thread.
 */
import { Button, ThreadList } from '../../chat';
import { FAMILY_CID } from '../../clients/chat/testing';
import { useFakeChat } from '../fakeChat';
import { addFakeThreads } from '../fakeThreads';
import { State, States } from '../States';

export default function Threads() {
  const { service } = useFakeChat();
  // Called before the lists are rendered, so the first one has threads to show.
  addFakeThreads(service);

  // The reply needs the id of the message before it, as `parent_id` is what makes it an answer in
  // a thread.
  function beginThread() {
    const { id } = service.say(FAMILY_CID, 'anna', 'Does anyone want the old sofa?');
    service.say(FAMILY_CID, 'ben', { parent_id: id, text: 'Yes!' });
  }

  // The last two lists get their state through props, so they can stand beside the filled one.
  return (
    <States>
      <State edgeToEdge height={380} name="Unread, with a draft, and an own one">
        <ThreadList />
      </State>
      <State name="The banner">
        <Button label="Ben answers a new thread" onPress={beginThread} type="outline" variant="secondary" />
      </State>
      <State edgeToEdge height={226} name="Loading">
        <ThreadList isFocused={false} isLoading />
      </State>
      <State edgeToEdge height={160} name="Empty">
        <ThreadList isFocused={false} isLoading={false} isLoadingNext={false} threads={[]} />
      </State>
    </States>
  );
}
