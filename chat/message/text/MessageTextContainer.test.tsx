/*
 * Checks the text block of a bubble in a real browser, from links, mentions and translations to
 * lists, tables and wide code. `show` renders one message with the given text, and the helpers
 * after it find a piece of that text inside the block and read its computed style or its box. Many
 * expectations are therefore about layout and colour as the browser resolves them, and not about
 * the element tree.
 */
import { Text } from 'react-native';
import { onTestFinished } from 'vitest';
import { commands, page, userEvent } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { makeMessage, people } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import type { ChannelProps } from '../../channel/screen/Channel';
import { renderMessage } from '../../testing';
import type { MessageTextProps } from './MessageTextContainer';

/**
 * `patch` can replace any field of the made message, while `props` go to the channel around it.
 */
const show = (text: string, patch?: Partial<Message>, props?: ChannelProps) =>
  renderMessage({ message: makeMessage({ text, ...patch }) }, { props });

const block = page.getByTestId('message-text-container');
/**
 * The match is exact, so a piece is found only where an element holds just that text; the search
 * stays inside the block.
 */
const words = (text: string) => block.getByText(text, { exact: true });
const styleOf = (text: string) => getComputedStyle(words(text).element());
const boxOf = (text: string) => words(text).element().getBoundingClientRect();

test('a link opens its whole address, and not while presses are off', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { redraw } = await show("Look: example.com/it's_here.");
  await block.getByRole('link').click();
  expect(open).toHaveBeenCalledExactlyOnceWith("http://example.com/it's_here", '_blank', 'noopener');

  redraw({ preventPress: true });
  // Forced, because the click should be sent even if the link no longer counts as ready for one.
  await block.getByRole('link').click({ force: true });
  expect(open).toHaveBeenCalledOnce();
});

test('Enter opens the link that has the focus, and is no press of the bubble', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const onPressInMessage = vi.fn();
  await show('example.com', {}, { onPressInMessage });
  // Focused directly, so that no pointer press comes before the key and `onPressInMessage` could
  // only be called by Enter.
  block.getByRole('link').element().focus();
  await userEvent.keyboard('{Enter}');
  expect(open).toHaveBeenCalledOnce();
  expect(onPressInMessage).not.toHaveBeenCalled();
});

test('a long press on a link lifts the message, and letting go does not open the link', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  await show('example.com');
  const { left, top } = boxOf('example.com');
  await commands.mouse([left + 10, top + 10, 'down']);
  // The menu is the sign that the long press has fired; letting go before it shows would be an
  // ordinary click.
  await expect.element(page.getByText('Copy Message')).toBeVisible();
  await commands.mouse([left + 10, top + 10, 'up']);
  expect(open).not.toHaveBeenCalled();

  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Copy Message')).not.toBeInTheDocument();
});

test.each(['> ', '- a\n', 'a\n\n', '```\na\n```\n', 'a|b\n-|-\n\n', '**_a_** ', 'a.co '])(
  'the longest message of %j is drawn to its end, with a bounded number of views',
  async (piece) => {
    // `padEnd` repeats the piece up to 4995 characters and cuts the last one short, so with the
    // ending there are 4999. For `> ` that is almost 2500 quote marks in a row, which must neither
    // lose the ending nor each add views without limit.
    await show(`${''.padEnd(4995, piece)} end`);
    expect(block.element().textContent).toMatch(/end$/);
    expect(block.element().querySelectorAll('div').length).toBeLessThan(1000);
  },
);

test('a mention has the colour of its kind, and a press tells whom it names', async () => {
  const onPressMessage = vi.fn();
  // A name with a space, an apostrophe and a hyphen shows that the mention is found by the whole
  // name and not by a word pattern.
  const user = { id: 'pat', name: "Pat O'Neil-Smith" };
  const message = makeMessage({
    mentioned_channel: true,
    mentioned_group_ids: ['cousins'],
    mentioned_roles: ['admin'],
    mentioned_users: [people.rose, user],
    text: "@Pat O'Neil-Smith and @channel, @admin or @cousins",
  });
  // Four colours that differ only in their last number, so that two kinds mixed up would be
  // noticed.
  const semantics = {
    chatTextMentionBroadcast: 'rgb(0, 0, 2)',
    chatTextMentionGroup: 'rgb(0, 0, 4)',
    chatTextMentionRole: 'rgb(0, 0, 3)',
    chatTextMentionUser: 'rgb(0, 0, 1)',
  };
  await renderMessage({ message }, { chat: { style: { semantics } }, props: { onPressMessage } });

  expect(styleOf("@Pat O'Neil-Smith").color).toBe('rgb(0, 0, 1)');
  expect(styleOf('@channel').color).toBe('rgb(0, 0, 2)');
  expect(styleOf('@admin').color).toBe('rgb(0, 0, 3)');
  expect(styleOf('@cousins').color).toBe('rgb(0, 0, 4)');

  await words("@Pat O'Neil-Smith").click();
  await words('@channel').click();
  const entity = { ...user, mentionType: 'user' };
  // A user's mention carries the person twice, as entity and as `user`; a channel's mention has no
  // person, so `user` is undefined.
  expect(onPressMessage.mock.calls).toMatchObject([
    [{ additionalInfo: { mentionedEntity: entity, user: entity }, emitter: 'textMention' }],
    [{ additionalInfo: { mentionedEntity: { mentionType: 'channel' }, user: undefined } }],
  ]);
});

test('a mention by a former name still leads to the person, unless somebody else has that name now', async () => {
  const onPressMessage = vi.fn();
  // `Ann` is both a former name of `rose` and the present name of `ann`. The present name wins,
  // while `Rose`, which nobody has now, still leads to `rose`.
  const mentioned_users = [
    { id: 'rose', name: 'Grandma', former_names: ['Ann', 'Rose'] },
    { id: 'ann', name: 'Ann' },
  ];
  await show('@Rose and @Ann', { mentioned_users }, { onPressMessage });
  await words('@Rose').click();
  await words('@Ann').click();
  expect(onPressMessage.mock.calls.map(([{ additionalInfo }]) => additionalInfo.user.id)).toEqual([
    'rose',
    'ann',
  ]);
});

test('an edit shows on a page that the browser has translated', async () => {
  const { redraw } = await show('See you *there* again');
  // Does what a translating browser does: it swaps a text node that React still refers to. The
  // redraw has to build the block anew, which the container gets by using the text as its key.
  words('there').element().nextSibling!.replaceWith(' wieder');
  redraw({ message: makeMessage({ text: 'See *you*' }) });
  await expect.element(block).toHaveTextContent('See you');
});

test("the text is shown in the user's language", async () => {
  await show('Bonjour', { i18n: { en_text: 'Good morning' } });
  expect(block.element().textContent).toBe('Good morning');
});

// Letters of a single direction decide for their own block, whatever the interface or the block
// before it. Where both kinds are mixed, or there are no letters as in `12:30!`, the block follows
// the interface: `She said` with Hebrew runs `ltr` in one, `Anna` with Hebrew `rtl` in the other.
test.each([
  ['ltr', '', 'מה שלומך?', 'rtl'],
  ['ltr', 'Hello!\n\n', '3 ימים!', 'rtl'],
  ['ltr', '# ', 'مرحبا!', 'rtl'],
  ['ltr', '- ', 'חלב!', 'rtl'],
  ['ltr', '', 'She said שלום!', 'ltr'],
  ['rtl', '', 'How are you?', 'ltr'],
  ['rtl', '', 'Anna מה שלומך?', 'rtl'],
  ['rtl', '', '12:30!', 'rtl'],
])('in an interface that is %s, %j and %j runs %s', async (dir, start, text, direction) => {
  document.dir = dir;
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  await show(start + text);
  expect(styleOf(text).direction).toBe(direction);
});

test('emojis alone are large, with a line that is high enough for them', async () => {
  await show('🎉');
  expect(styleOf('🎉')).toMatchObject({ fontSize: '50px', lineHeight: 'normal' });
});

test('with a line limit only the first paragraph shows, cut to it', async () => {
  await show('a\nb\nc\n\nsecond', {}, { messageTextNumberOfLines: 2 });
  // All three lines stay in the document, since the limit cuts only what is visible; the second
  // paragraph is left out altogether.
  expect(block.element().textContent).toBe('a\nb\nc');
  // Two lines of 20 each. The text is looked up with spaces because the query collapses line
  // breaks.
  expect(boxOf('a b c').height).toBe(40);
});

test("an app's rules replace and add to the kit's", async () => {
  // `link` gives only an `output`, so the kit's matching still applies and supplies the target
  // with its scheme; `tag` is a complete new rule.
  const markdownRules: ChannelProps['markdownRules'] = {
    link: { output: (node) => <Text>«{node.target}»</Text> },
    tag: {
      // Anchored at the start, since `source` is the text that remains to be parsed; outside
      // inline text the rule declines.
      match: (source, state) => (state.inline ? /^#(\w+)/.exec(source) : null),
      order: 1,
      output: (node, output, state) => <Text>tag:{output(node.content, state)}</Text>,
      parse: ([, content]) => ({ content }),
    },
  };
  await show('a.com **is** #new', {}, { markdownRules });
  expect(block.element().textContent).toBe('«http://a.com» is tag:new');
});

test("an app's text view can draw with the kit's", async () => {
  // `theme` is the whole result of `useTheme`, hence the second `.theme`. The asterisks are added
  // by the app's view, so italics prove that its text went through the kit's markdown.
  const MessageText = ({ message, renderText, theme }: MessageTextProps) =>
    renderText({ message: { text: `*${message.text}!*` }, semantics: theme.theme.semantics });
  await renderMessage({ message: makeMessage({ text: 'Hi' }) }, { components: { MessageText } });
  expect(styleOf('Hi!').fontStyle).toBe('italic');
});

test('items keep their numbers, and a nested list stands under its item', async () => {
  await show('3. Pack\n - socks\n4. Go');
  const rows = page.getByTestId('list-item').elements();
  // The nested row lies inside the first one, so its text appears twice: as part of its parent and
  // as a row of its own.
  expect(rows.map((row) => row.textContent)).toEqual(['3. Pack• socks', '• socks', '4. Go']);
  expect(boxOf('socks').top).toBe(boxOf('Pack').bottom);
});

test('the cells of a row stand side by side, however ragged the table is', async () => {
  await show('| A | B |\n|-|-|\n| a much longer cell than a bubble has room for |\n| c | d | e |');
  // The table has two columns, but one row has a single long cell and the next has three; the
  // extra cell must still share the top of its row.
  expect([boxOf('d').top, boxOf('e').top]).toEqual([boxOf('c').top, boxOf('c').top]);
});

// Three texts, a line of words, an unbroken word and a long address, each plain, quoted, in a
// nested list and as a heading: twelve cases, named by index.
test.each(
  ['word '.repeat(40), 'x'.repeat(200), `a.com/${'x'.repeat(200)}`].flatMap((text) =>
    ['', '> ', '- a\n - ', '# '].map((start) => start + text),
  ),
)('nothing sticks out of the bubble: %#', async (text) => {
  await show(text);
  const { clientWidth, scrollWidth } = block.element();
  // A scroll width above the client width would mean that something overflows; 256 is the
  // container's own maximum.
  expect(scrollWidth).toBe(clientWidth);
  expect(clientWidth).toBeLessThanOrEqual(256);
});

// Each of the many moves waits for a frame, and a busy machine has few.
test.each(['mouse', 'finger'] as const)(
  'wide code follows a %s sideways, within its bounds, and does not quote the message',
  async (pointer) => {
    // Replaces the quoting of a swiped message, so any swipe that gets past the scroller would be
    // recorded here.
    const customMessageSwipeAction = vi.fn();
    await show(`\`\`\`\n${'code '.repeat(20)}\n\`\`\``, {}, { customMessageSwipeAction });
    const scroller = page.getByTestId('markdown-scroller').element();
    const { left, top } = scroller.getBoundingClientRect();
    const pan = (from: number, to: number) => drag(pointer, [left + from, top + 25], [left + to, top + 25]);

    await pan(220, 20);
    await expect.poll(() => scroller.scrollLeft).toBeGreaterThan(80);
    await pan(220, 20);
    // One pan covers 200, so more than 205 can only be reached if the second continues where the
    // first ended.
    await expect.poll(() => scroller.scrollLeft).toBeGreaterThan(205);
    // Three pans of 230 go further back than the two went forward, which shows that the position
    // stops at 0.
    for (let back = 0; back < 3; back++) await pan(10, 240);
    await expect.poll(() => scroller.scrollLeft).toBe(0);
    expect(customMessageSwipeAction).not.toHaveBeenCalled();
    expect(getComputedStyle(scroller).touchAction).toBe('pan-y');
  },
  120_000,
);
