/*
 * Test support that mounts the composer below its suggestion list in a channel, with transitions
 * overridden, and returns handles for driving and inspecting it. A small component inside the tree
 * copies the context values out on each of its renders, since hooks cannot be called from the test
 * itself.
 */
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { noTransitions, WithAnimations } from '../../root/animations/AnimationsContext';
import {
  useMessageComposerAPIContext,
  useMessageComposerContext,
} from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { renderInChannel } from '../../testing';
import { MessageComposer } from '../MessageComposer';
import { AutoCompleteSuggestionList } from '../suggestions/AutoCompleteSuggestionList';

const useContexts = () => ({
  ...useMessageComposerAPIContext(),
  ...useMessageComposerContext(),
  ...useMessageInputContext(),
});

export const box = page.getByTestId('auto-complete-text-input');
export const boxElement = () => box.element() as HTMLTextAreaElement;

/** The composer as the app sets it up, under its suggestions. `kit` holds the latest of what its contexts offer. */
export async function renderComposer(options?: Parameters<typeof renderInChannel>[1]) {
  // One object is kept and refilled, so read `kit.something` when it is needed: a value
  // destructured earlier stays as it was at that render.
  const kit = {} as ReturnType<typeof useContexts>;
  function Screen() {
    Object.assign(kit, useContexts());
    return (
      <WithAnimations overrides={noTransitions}>
        <View style={{ height: 300, justifyContent: 'flex-end' }}>
          <AutoCompleteSuggestionList />
        </View>
        <MessageComposer />
      </WithAnimations>
    );
  }
  const view = await renderInChannel(<Screen />, options);
  // These are functions so that each call reads what has been sent or notified by then.
  const sentTexts = () => view.service.callsOf('sendMessage').map(({ content }) => content.text);
  const notices = () => view.client.notifications.notifications.map(({ message }) => message);
  return {
    ...view,
    cid: view.channel.cid ?? '',
    composer: view.channel.messageComposer,
    kit,
    notices,
    sentTexts,
  };
}
