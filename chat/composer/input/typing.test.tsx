/*
 * Runs the composer's input in a real browser and follows text from the keys through
 * `TypingReporter` to the composer, the suggestions and the sent messages. Two ways of typing are
 * used on purpose: `userEvent` leaves time between keys, while `typeAtOnce` and `pressAtOnce` do
 * everything in one turn, before a delayed report can run. What arrives later is polled for; a
 * plain `expect` stands where the result has to hold at that very moment.
 */
import { createRef } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ME, makeMessage } from '../../../clients/chat/testing';
import { turnOnHighContrast } from '../../../testing/highContrast';
import type { InputBox } from '../../root/contexts/MessageInputContext';
import { createDrawCounter, flushSync, renderInChannel } from '../../testing';
import { composerSlots } from '../slots';
import { MentionSuggestionItem } from '../suggestions/MentionSuggestionItem';
import { box, boxElement, renderComposer } from '../testing/renderComposer';
import { AutoCompleteInput } from './AutoCompleteInput';

const send = page.getByRole('button', { name: 'Send' });
const suggestions = page.getByTestId('suggestion-item');

/** A keystroke after which no timer has run yet. */
function typeAtOnce(text: string) {
  // The browser inserts at the caret of the focused element, so the focus comes first. Nothing is
  // awaited between letters, and `flushSync` has React finish its work for each of them.
  boxElement().focus();
  for (const letter of text) flushSync(() => document.execCommand('insertText', false, letter));
}

/**
 * Gives back what `dispatchEvent` does: false once a listener has called `preventDefault`, which
 * needs `cancelable`, and true if the key was left to the browser. Such a made-up event enters no
 * text by itself, not even a line break.
 */
const pressAtOnce = (init: KeyboardEventInit) =>
  boxElement().dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init }));

test('Send sends what was typed, empties the box and leaves the focus in it', async () => {
  const { sentTexts } = await renderComposer();
  await expect.element(send).toBeDisabled();
  await userEvent.type(box, 'Hello');
  await send.click();
  await expect.poll(sentTexts).toEqual(['Hello']);
  await expect.element(box).toHaveValue('');
  await expect.element(box).toHaveFocus();
});

test('the placeholder stands in the box whenever it is empty', async () => {
  const { composer } = await renderComposer();
  const hint = () => boxElement().placeholder;
  // Sets the text through the composer, not the keys, so the hint must also go when no keystroke
  // has emptied or filled the box.
  composer.textComposer.handleChange({ selection: { start: 5, end: 5 }, text: 'Hello' });
  await expect.poll(hint).toBe('');
  await userEvent.clear(box);
  await expect.poll(hint).toBe('Send a message');
  await userEvent.type(box, 'Hello');
  expect(hint()).toBe('');
  await userEvent.keyboard('{Enter}');
  await expect.poll(hint).toBe('Send a message');
});

test('Enter sends and Shift+Enter breaks the line; the box grows to five lines and shrinks again', async () => {
  const { sentTexts } = await renderComposer();
  const height = () => boxElement().offsetHeight;
  expect(height()).toBe(44);
  // The first Enter meets an empty box and must neither send nor leave a line behind. From 44 to
  // 64 a line is 20 high, which leaves 24 for padding. The text ends up with seven lines, but the
  // box stops at five: 5 * 20 + 24 = 124.
  await userEvent.type(box, '{Enter}a{Shift>}{Enter}{/Shift}b');
  expect(height()).toBe(64);
  await userEvent.keyboard('{Shift>}{Enter}{Enter}{Enter}{Enter}{Enter}{/Shift}c');
  expect(height()).toBe(124);
  await userEvent.keyboard('{Enter}');
  await expect.poll(sentTexts).toEqual(['a\nb\n\n\n\n\nc']);
  await expect.poll(height).toBe(44);
});

test.each([
  ['an input method is composing', { isComposing: true }, false],
  ['it has just confirmed a word', { keyCode: 229 }, false],
  ['the keyboard is a touch keyboard', {}, true],
])('Enter is left alone while %s', async (_, init, isTouch) => {
  const { composer } = await renderComposer();
  if (isTouch) {
    // The query `all` matches in every browser, so from here on each media query that is asked
    // reports a match, whatever it says. The spy is undone afterwards, or later tests would see a
    // touch keyboard too.
    const spy = vi.spyOn(window, 'matchMedia').mockReturnValue(matchMedia('all'));
    onTestFinished(() => spy.mockRestore());
  }
  await userEvent.type(box, 'ni');
  // True means that nobody prevented the key's default. The poll after it shows that the text was
  // not sent either, as sending would have emptied the composer.
  expect(pressAtOnce({ key: 'Enter', ...init })).toBe(true);
  await expect.poll(() => composer.textComposer.text).toBe('ni');
});

test('an Enter that is held chooses a suggestion, and does not go on to send', async () => {
  const { composer, sentTexts } = await renderComposer();
  await userEvent.type(box, 'Ask @ros');
  await expect.element(suggestions).toBeVisible();
  // Three keydowns without a pause, as from a key held down. The first chooses and shuts the list,
  // and the two repeats then find no list; they must not count as a fresh Enter that sends.
  for (const repeat of [false, true, true]) flushSync(() => pressAtOnce({ key: 'Enter', repeat }));
  await expect.poll(() => composer.textComposer.text).toBe('Ask @Grandma Rose ');
  expect(sentTexts()).toEqual([]);
});

/** An app's own input need not hand on the reference that it is given. */
const Unreachable = ({ ref: _, ...props }: TextInputProps & { ref?: unknown }) => <TextInput {...props} />;

test.each([
  ['', TextInput],
  [" of an app's own input", Unreachable],
])('letters typed in the same turn as Enter%s go into the right messages', async (_, TextInputComponent) => {
  // `Unreachable` drops its `ref`, so that box cannot be emptied by reference and has to follow
  // the value it is handed. `TextInput` itself takes the direct way.
  const InputView = () => <AutoCompleteInput TextInputComponent={TextInputComponent} />;
  const { composer, sentTexts } = await renderComposer({ components: { InputView } });
  // When Enter comes, `one` is still waiting in the reporter, so it has to be reported before the
  // message is made. `two` follows before any timer has run: it may neither join the first message
  // nor be lost when the box is emptied.
  typeAtOnce('one');
  flushSync(() => pressAtOnce({ key: 'Enter' }));
  typeAtOnce('two');
  await expect.poll(sentTexts).toEqual(['one']);
  await expect.poll(() => composer.textComposer.text).toBe('two');
  await expect.element(box).toHaveValue('two');
});

test('so do they after a second box, as of another screen, has shown the same chat', async () => {
  const boxes = (hasSecond: boolean) => (
    <>
      <AutoCompleteInput />
      {hasSecond && <AutoCompleteInput />}
    </>
  );
  // Both boxes report to one composer, and `reports` holds a single entry for it. The entry is
  // written on typing, not on mounting, so the box that stays must be the one that Enter asks,
  // though the other was mounted after it.
  const { rerender, service } = await renderInChannel(boxes(true));
  rerender(boxes(false));
  typeAtOnce('one');
  flushSync(() => pressAtOnce({ key: 'Enter' }));
  await expect.poll(() => service.callsOf('sendMessage').map(({ content }) => content.text)).toEqual(['one']);
});

test('keystrokes of one turn are one report, and the last of them survives leaving the screen', async () => {
  const { composer, unmount } = await renderComposer();
  const handleChange = vi.spyOn(composer.textComposer, 'handleChange');
  typeAtOnce('abc');
  expect(handleChange).not.toHaveBeenCalled();
  // Leaving runs the undo function of `follow`, which reports what is still waiting. Three letters
  // with their text and caret events come out as one call, with the last text and the caret at 3.
  unmount();
  expect(handleChange.mock.calls).toEqual([[{ selection: { end: 3, start: 3 }, text: 'abc' }]]);
});

test('a draft from another phone shows, but never over a letter that was just typed', async () => {
  const { composer } = await renderComposer();
  composer.textComposer.load({ text: 'Dear ' });
  await expect.element(box).toHaveValue('Dear ');
  // Now `Dear B` is unreported and differs from the last known `Dear `, so `takeOver` does not
  // show the text loaded next. The report then runs and puts `Dear B` over it in the composer.
  typeAtOnce('B');
  composer.textComposer.load({ text: 'Something else' });
  await expect.poll(() => composer.textComposer.text).toBe('Dear B');
  await expect.element(box).toHaveValue('Dear B');
});

test('a keystroke redraws nothing', async () => {
  const { Counted, takeDraws } = createDrawCounter();
  const counted = (
    id: 'InputView' | 'MessageComposerLeadingView' | 'MessageInputHeaderView' | 'MessageInputTrailingView',
  ) => {
    const Piece = composerSlots[id];
    return [
      id,
      () => (
        <Counted id={id}>
          <Piece />
        </Counted>
      ),
    ] as const;
  };
  const ids = [
    'InputView',
    'MessageComposerLeadingView',
    'MessageInputHeaderView',
    'MessageInputTrailingView',
  ] as const;
  const { composer } = await renderComposer({ components: Object.fromEntries(ids.map(counted)) });
  composer.setQuotedMessage(makeMessage());
  await userEvent.type(box, 'a');
  await expect.element(send).toBeEnabled();
  // The first letter may redraw, since it removes the placeholder and enables Send. Its draws are
  // taken out here, so that what is counted below comes from `bcd` alone.
  takeDraws();
  await userEvent.keyboard('bcd');
  await expect.poll(() => composer.textComposer.text).toBe('abcd');
  expect(takeDraws()).toEqual({});
});

test("an app's own input is handed every text as its value", async () => {
  // A set keeps each value once, in the order of its first appearance, so repeated draws with the
  // same value do not matter, but a skipped or an extra text does.
  const values = new Set<string | undefined>();
  function Own(props: TextInputProps) {
    values.add(props.value);
    return <TextInput {...props} />;
  }
  const { channel } = await renderInChannel(<AutoCompleteInput TextInputComponent={Own} />);
  channel.messageComposer.textComposer.load({ text: 'Dear ' });
  await expect.element(box).toHaveValue('Dear ');
  boxElement().focus();
  await userEvent.keyboard('B');
  await expect.poll(() => [...values]).toEqual(['', 'Dear ', 'Dear B']);
});

// A `ref` and `multiline: false` make `BoundInput` treat the input as altered, while
// `defaultValue` does not. All three cases must start with the composer's empty text and follow it
// both ways.
test.each([{ defaultValue: 'Unused' }, { ref: () => {} }, { multiline: false }])(
  "with an app's %o the box still shows the composer's text",
  async (props) => {
    const { channel } = await renderInChannel(<AutoCompleteInput {...props} />);
    const { textComposer } = channel.messageComposer;
    await expect.element(box).toHaveValue('');
    await userEvent.type(box, 'Hello');
    // Waits for the report. Were the empty text loaded while letters are still waiting, the
    // letters would win.
    await expect.poll(() => textComposer.text).toBe('Hello');
    textComposer.load({ text: '' });
    await expect.element(box).toHaveValue('');
  },
);

test('its handle empties and refills the box, and leaves the composer alone', async () => {
  const handle = createRef<InputBox>();
  const { channel } = await renderInChannel(<AutoCompleteInput setInputBoxRef={handle} />);
  const { textComposer } = channel.messageComposer;
  textComposer.load({ text: 'Dear' });
  await expect.element(box).toHaveValue('Dear');
  // The handle changes only what the box shows. The composer's `Dear` has to survive both calls,
  // so neither may pass for typing and be reported.
  handle.current?.clearState();
  await expect.element(box).toHaveValue('');
  handle.current?.restoreState('Other');
  await expect.element(box).toHaveValue('Other');
  expect(textComposer.text).toBe('Dear');
});

test('a pressed suggestion goes into the middle of the text, with the caret after it', async () => {
  const { service } = await renderComposer();
  // `Ask  today` has ten characters, so six steps left put the caret at 4, between the two spaces.
  // The space already there serves as the one after the name: the result has no double space.
  await userEvent.type(box, 'Ask  today{ArrowLeft>6/}@ros');
  await expect.element(page.getByTestId('mentions-item-name')).toHaveTextContent('Grandma Rose');
  await expect.element(page.getByText('Ros', { exact: true })).toHaveStyle({ fontWeight: '700' });
  await suggestions.click();
  // Nothing clicks into the box again, so the press on the suggestion must have left it the focus.
  await userEvent.keyboard('first ');
  await expect.element(box).toHaveValue('Ask @Grandma Rose first today');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => service.callsOf('sendMessage')[0]?.content.mentioned_user_ids).toEqual(['rose']);
});

test('the keyboard walks through the suggestions, chooses one and shuts the list', async () => {
  const { sentTexts } = await renderComposer();
  await userEvent.type(box, '@');
  await expect.element(suggestions.first()).toBeVisible();
  await userEvent.keyboard('{ArrowDown>9/}');
  await expect.element(page.getByText('@here')).toBeInViewport();
  await userEvent.keyboard('{ArrowUp}{Enter}:heart');
  await expect.element(page.getByText('Emoji matching "heart"')).toBeVisible();
  await userEvent.keyboard('{Tab}@{Escape}');
  await expect.element(box).toHaveValue('@channel ❤️ @');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await userEvent.keyboard('{Enter}');
  await expect.poll(sentTexts).toEqual(['@channel ❤️ @']);
});

test("in a system's high contrast one sees which suggestion the keyboard has come to", async () => {
  await turnOnHighContrast();
  await renderComposer();
  await userEvent.type(box, '@');
  await expect.element(suggestions.nth(1)).toBeVisible();
  await userEvent.keyboard('{ArrowDown}');
  // The highlight is on the element around a row, not on the row. After one step down the second
  // row must have lost its white ground and the first must still have it.
  const groundOf = (row: number) =>
    getComputedStyle(suggestions.nth(row).element().parentElement!).backgroundColor;
  await expect.poll(() => groundOf(1)).not.toContain('255, 255, 255');
  expect(groundOf(0)).toContain('255, 255, 255');
});

// A list alone does not make Enter choose: with `:-P` and `:100` it is open, yet the text goes out
// as typed, while `:heart` is replaced by the first Enter and sent by the second. An arrow key
// makes the choice deliberate, so `:100` then becomes 💯. A colon right after a letter, accented or
// Cyrillic ones included, opens no list.
test.each([
  { keys: '{Enter}', lists: true, sent: 'just kidding :-P', typed: 'just kidding :-P' },
  { keys: '{Enter}', lists: true, sent: 'score :100', typed: 'score :100' },
  { keys: '{Enter}', lists: false, sent: 'Café:12', typed: 'Café:12' },
  { keys: '{Enter}', lists: false, sent: 'Время:10', typed: 'Время:10' },
  { keys: '{Enter}{Enter}', lists: true, sent: 'love ❤️', typed: 'love :heart' },
  { keys: '{ArrowDown}{Enter}{Enter}', lists: true, sent: 'score 💯', typed: 'score :100' },
])('$typed and $keys send $sent', async ({ keys, lists, sent, typed }) => {
  const { composer, sentTexts } = await renderComposer();
  await userEvent.fill(box, typed);
  await expect.poll(() => composer.textComposer.text).toBe(typed);
  expect(Boolean(composer.textComposer.state.getLatestValue().suggestions)).toBe(lists);
  if (lists) await expect.element(suggestions.first()).toBeVisible();
  await userEvent.keyboard(keys);
  await expect.poll(sentTexts).toEqual([sent]);
});

test('a further letter brings a scrolled list back to its best matches', async () => {
  await renderComposer();
  await userEvent.type(box, ':sm');
  // Ten rows have to be there before the list can be scrolled.
  await expect.element(suggestions.nth(9)).toBeInTheDocument();
  const list = page.getByTestId('auto-complete-suggestion-list').element();
  list.scrollTop = 200;
  await userEvent.keyboard('i');
  await expect.element(page.getByText('Emoji matching "smi"')).toBeInTheDocument();
  await expect.poll(() => list.scrollTop).toBe(0);
});

test("the card keeps its height from letter to letter, also with an app's low rows", async () => {
  const AutoCompleteSuggestionItem = () => <View style={{ height: 24 }} testID="suggestion-item" />;
  await renderComposer({ components: { AutoCompleteSuggestionItem } });
  await userEvent.type(box, ':fa');
  await expect.element(suggestions.nth(12)).toBeInTheDocument();
  const card = page.getByRole('menu').element() as HTMLElement;
  // The observer's callback runs right after each change to the card's content, so a height held
  // only for a moment, as between two sets of matches, would be a second entry. Watching starts
  // with the list filled, which leaves its opening out.
  const heights = new Set<number>();
  const observer = new MutationObserver(() => heights.add(card.offsetHeight));
  observer.observe(card, { characterData: true, childList: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  await userEvent.keyboard('c');
  await expect.element(page.getByText('Emoji matching "fac"')).toBeVisible();
  await expect.element(suggestions.nth(12)).toBeInTheDocument();
  expect([...heights]).toEqual([240]);
});

test('the end of the list brings its next page', async () => {
  await renderComposer();
  await userEvent.type(box, ':fa');
  await expect.element(suggestions.first()).toBeVisible();
  const list = page.getByTestId('auto-complete-suggestion-list').element();
  // Every poll scrolls to the end as it is then, since arriving rows move it further down.
  const scrollOn = () => {
    list.scrollTop = list.scrollHeight;
    return suggestions.elements().length;
  };
  await expect.poll(scrollOn).toBeGreaterThan(25);
});

test('a command becomes a chip and takes the place of the attach button until it is dropped', async () => {
  await renderComposer();
  await userEvent.type(box, '/un');
  await page.getByText('Unmute', { exact: true }).click();
  await expect.element(page.getByText('UNMUTE', { exact: true })).toBeVisible();
  await expect.element(box).toHaveAttribute('placeholder', '@username');
  // With a command active the button is called Save, and it stays disabled while no user is named.
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await expect.element(page.getByTestId('attach-button')).not.toBeInTheDocument();
  await page.getByTestId('clear-command-button').click();
  await expect.element(box).toHaveAttribute('placeholder', 'Send a message');
  await expect.element(page.getByTestId('attach-button')).toBeVisible();
});

test('in slow mode the seconds show and Enter waits, but an edit can be saved', async () => {
  const { cid, composer, kit, service } = await renderComposer();
  // The wait is long enough not to run out during the test, and the user's own message below
  // starts it. Enter must leave `Second` in the box, whereas the edit enables the button though
  // the wait goes on.
  service.updateChat(cid, { cooldown: 600 });
  const { id } = service.say(cid, ME.id, 'First');
  await expect.element(page.getByTestId('cooldown-timer')).toBeDisabled();
  expect(boxElement().placeholder).toMatch(/^Slow mode, wait \d+s\.\.\.$/);
  await userEvent.type(box, 'Second{Enter}');
  expect(composer.textComposer.text).toBe('Second');
  kit.setEditingState(makeMessage({ id, text: 'First', user: ME }));
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeEnabled();
});

test.each([
  [{ id: 'admin', mentionType: 'role', name: 'admin' }, '@adminNotify all admin members'],
  [{ description: 'All eight', id: 'g1', mentionType: 'user_group', name: 'cousins' }, '@cousinsAll eight'],
] as const)('the suggestion %j tells whom it reaches', async (entity, text) => {
  // `textContent` joins name and explanation without a space. A role gets a sentence made from its
  // name, the group shows its own description.
  const { host } = await renderInChannel(<MentionSuggestionItem {...entity} />);
  await expect.poll(() => host.textContent).toBe(text);
});
