/*
 * Checks when the context value of a message keeps its identity between two draws. Each draw
 * builds its fields from scratch, and a row of the table then changes one of them or none.
 */
import { makeAttachment, makeMessage } from '../../clients/chat/testing';
import type { MessageContextValue } from '../root/contexts/MessageContext';
import { renderHook } from '../testing';
import { useCreateMessageContext } from './useCreateMessageContext';

const message = makeMessage({ attachments: [makeAttachment.image()], quoted_message: makeMessage() });
/**
 * Shared by all draws, because this field is compared by identity and a new function would count
 * as a change.
 */
const goToMessage = async () => {};
const like = (count: number) => ({ count, firstReactionAt: new Date(5), own: false, type: 'like' });

/** As a caller would who remembers nothing between draws. */
function makeFields(changes: object) {
  // The clone is equal to the message but not identical, so keeping the value needs a comparison
  // by content.
  const copy = structuredClone(message);
  return {
    goToMessage,
    images: copy.attachments,
    message: copy,
    messageActionHandlers: { handleCopyMessage: () => {} },
    myMessageTheme: { screenPadding: 4 },
    onPress: () => {},
    onPressIn: null,
    reactions: [like(1)],
    ...changes,
  } as unknown as MessageContextValue;
}

test.for<[string, object, boolean]>([
  ['equal records and new handlers', {}, true],
  ['another text', { message: { ...message, text: 'Other' } }, false],
  [
    'an edited quote',
    { message: { ...message, quoted_message: { ...message.quoted_message, text: 'Other' } } },
    false,
  ],
  ['a further reaction', { reactions: [like(2)] }, false],
  ['another theme', { myMessageTheme: { screenPadding: 8 } }, false],
  ['a handler where there was none', { onPressIn: () => {} }, false],
  ['another way to jump', { goToMessage: async () => {} }, false],
  ['a field that was absent', { preventPress: true }, false],
])('a draw with %s', ([, changes, keepsValue]) => {
  // The hook's callback reads this variable on each draw, so assigning it before rerender changes
  // the second draw only.
  let given = {};
  const { rerender, result } = renderHook(() => useCreateMessageContext(makeFields(given)));
  const before = result.current;
  given = changes;
  rerender();
  expect(result.current === before).toBe(keepsValue);
});
