/*
 * Runs polls in a real browser against a test chat service and checks what a user reads, presses
 * and is told. Each test starts with `ask`, which opens a channel, waits for the poll to reach the
 * client and returns the service, the poll's context and a `draw` function. Other members act
 * through `polls`, the user through the page or the poll object, and polled assertions wait until
 * both have reached the screen. Where timing matters, `service.hold`, `service.fail` and spies on
 * `queryAnswers` decide when a reply comes and whether it succeeds.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { page, userEvent } from 'vitest/browser';
import { RequestError } from '../../clients/chat';
import { FAMILY_CID, type PollPlan } from '../../clients/chat/testing';
import { MessageList } from '../channel/list/MessageList';
import type { ChannelProps } from '../channel/screen/Channel';
import { ChannelPreviewMessage } from '../channel-list/row/ChannelPreviewMessage';
import { Message, type MessageProps } from '../message/Message';
import { createDrawCounter, openChannel, type RenderOptions, render, renderHook } from '../testing';
import { Poll } from './card/Poll';
import { AddCommentButton, ViewResultsButton } from './card/PollButtons';
import { VoteButton } from './card/PollOption';
import { PollContextProvider, type PollContextValue } from './state/PollContext';
import { usePollAnswersPagination } from './state/pagination';

/**
 * Slices of it fall on both sides of what the card lists: five options need no extra button, six
 * give '+1 More Option', and the full seven '+2 More Options'.
 */
const SEVEN = ['A', 'B', 'C', 'D', 'E', 'F', 'G'];

/**
 * Without `exact` the name would also match longer labels that contain it, and a click on several
 * matches fails.
 */
const button = (name: string) => page.getByRole('button', { exact: true, name });
/**
 * A locator is resolved at each use, so this constant finds whichever dialog stands last in the
 * document at that moment, including one opened from another.
 */
const dialog = page.getByRole('dialog').last();

/** Until it slides in, the toolkit's modal stands unseen in its place: a press on it would begin there and end below. */
async function openModal(name: string) {
  await button(name).click();
  await expect.element(dialog).toBeVisible();
}

/**
 * Returns a polled assertion and not the texts, so callers must await it: the elements are read
 * again until the matcher passes or time runs out. Nested texts are joined without spaces, hence
 * strings like 'Option 3Pizza0 votes'.
 */
const textsOf = (testId: string, within: Pick<typeof page, 'getByTestId'> = page) =>
  expect.poll(() =>
    within
      .getByTestId(testId)
      .elements()
      .map((element) => element.textContent),
  );

/**
 * The user of these tests is anna, so a poll asked by the default ben is someone else's and offers
 * her no 'End Vote'. Pass `by: 'anna'` to test what an author can do.
 */
async function ask(plan?: PollPlan, { by = 'ben', props }: { by?: string; props?: ChannelProps } = {}) {
  const chat = await openChannel({ props });
  const { polls } = chat.service;
  // Comes before the question is asked, so that no event about the poll can pass while the client
  // is not yet listening.
  chat.client.polls.registerSubscriptions();
  const id = polls.ask(FAMILY_CID, by, plan);
  // The poll reaches the client's state some time after it is asked. Without this wait the `!`
  // below could let undefined through into the context.
  await expect.poll(() => chat.client.polls.fromState(id)).toBeDefined();
  const context = {
    message: chat.channel.messagePaginator.getItem(id)!,
    poll: chat.client.polls.fromState(id)!,
  };
  // Passing undefined as `ui` draws the plain card, which lets a test give options alone. Those
  // options are spread last and win over the channel's.
  const draw = (ui: ReactNode = <Poll {...context} />, options?: RenderOptions) =>
    render(ui, { ...chat.options, ...options });
  // Reads the list anew at each call, so that it can be polled while notices are still coming in.
  const notices = () => chat.client.notifications.notifications.map(({ type }) => type);
  return { ...chat, context, draw, id, notices, polls };
}

describe('the card', () => {
  // The rows set one rule against another. A closed poll has no controls at all, a limit of 3
  // means nothing while votes are unique, and a limit of 1 still gives checkboxes once they are
  // not. The count of 3 is that of the default options.
  test.each<[PollPlan, string, string, number]>([
    [{ is_closed: true }, 'Poll has ended', 'radio', 0],
    [{ max_votes_allowed: 3 }, 'Select one', 'radio', 3],
    [{ enforce_unique_vote: false, max_votes_allowed: 1 }, 'Select up to 1', 'checkbox', 3],
    [{ enforce_unique_vote: false }, 'Select one or more', 'checkbox', 3],
  ])('of %o says "%s"', async (plan, subtitle, role, controls) => {
    // Added to each plan, so that each row also checks that the translated name is what the card
    // shows.
    (await ask({ ...plan, name_i18n: { en_text: 'Translated' } })).draw();
    await expect.element(page.getByText(subtitle, { exact: true })).toBeVisible();
    await expect.element(page.getByText('Translated')).toBeVisible();
    expect(page.getByRole(role).elements()).toHaveLength(controls);
  });

  // The whole list of labels is compared, so a button too many or in the wrong order fails as
  // well. The last row shows that closing a poll takes away even its author's 'End Vote', along
  // with comments and suggestions.
  test.each<[string, PollPlan, string[]]>([
    ['ben', { options: SEVEN.slice(0, 5) }, ['View Results']],
    [
      'ben',
      { options: SEVEN.slice(0, 6), allow_answers: true },
      ['+1 More Option', 'View Results', 'Add a comment'],
    ],
    ['anna', { allow_user_suggested_options: true }, ['View Results', 'End Vote', 'Suggest an option']],
    ['anna', { allow_answers: true, allow_user_suggested_options: true, is_closed: true }, ['View Results']],
  ])('by %s with %o offers %o', async (by, plan, labels) => {
    (await ask(plan, { by })).draw();
    await expect
      .poll(() =>
        page
          .getByRole('button')
          .elements()
          .map((each) => each.textContent),
      )
      .toEqual(labels);
  });

  test.each([188, 122])(
    'fits into a zoomed page’s bubble of %i points, with a long word and voters',
    async (width) => {
      const { context, draw, id, polls } = await ask({ options: ['Donaudampfschifffahrt'] });
      for (const voter of ['anna', 'rose', 'otto']) polls.vote(id, voter, 'option-0');
      draw(
        <View style={{ width }} testID="bubble">
          <Poll {...context} />
        </View>,
      );
      // The sizes below are measured only once, so the card must already show its three votes.
      await textsOf('poll-option-count').toEqual(['3']);
      // A scroll width equal to the given width means that nothing sticks out. The next check
      // covers the opposite fault, a label squeezed to almost nothing by the voters beside it.
      expect(page.getByTestId('bubble').element().scrollWidth).toBe(width);
      expect(page.getByText('Donaudampfschifffahrt').element().clientWidth).toBeGreaterThan(50);
    },
  );

  test('takes a vote from the space bar', async () => {
    (await ask()).draw();
    await textsOf('poll-option-count').toEqual(['0', '0', '0']);
    // Focus is set directly instead of by a click, so that the key press alone can account for the
    // vote.
    page.getByRole('radio').first().element().focus();
    await userEvent.keyboard(' ');
    await textsOf('poll-option-count').toEqual(['1', '0', '0']);
  });

  test('has no controls for a member who may not vote', async () => {
    (await ask({}, { props: { overrideOwnCapabilities: { castPollVote: false } } })).draw();
    // The counts prove that the card is drawn. Without this wait, the empty list of radios would
    // also be found on a page that has not drawn anything yet.
    await textsOf('poll-option-count').toEqual(['0', '0', '0']);
    expect(page.getByRole('radio').elements()).toEqual([]);
  });

  test('shows a vote at once and redraws no other message, nor its own frame', async () => {
    const { draw, id, polls, service } = await ask();
    // These votes make the numbers below: two for the first option and one for the second, before
    // the user adds her own.
    for (const voter of ['ben', 'rose']) polls.vote(id, voter, 'option-0');
    polls.vote(id, 'otto', 'option-1');
    const { Counted, takeDraws } = createDrawCounter();
    const Frame = vi.fn((props: MessageProps) => (
      <Counted id={props.message.id}>
        <Message {...props} />
      </Counted>
    ));
    polls.ask(FAMILY_CID, 'rose', { options: ['Yes'] });
    draw(<MessageList />, { components: { Message: Frame } });
    const pizza = page.getByRole('radio', { name: 'Pizza' });
    // The pointer is put in place beforehand, since the click would otherwise add a redraw for the
    // hover to those counted for the vote.
    await pizza.hover();
    // Polls until a take comes back empty, so that draws left over from opening the list are not
    // blamed on the vote.
    await expect.poll(takeDraws, { interval: 500 }).toEqual({});
    Frame.mockClear();

    // With the reply held back, the checked radio and the new bar can only come from the client's
    // own state.
    const release = service.hold('castPollVote');
    await pizza.click();
    await expect.element(pizza).toBeChecked();
    // The held vote is already counted: three of four votes are 75%, where two of three would have
    // been 67%.
    expect((page.getByTestId('poll-progress').first().element() as HTMLElement).style.width).toBe('75%');
    release();
    // A second press on the chosen option takes the vote back.
    await pizza.click();
    await expect
      .poll(() => service.callsOf('removePollVote'))
      .toEqual([{ option_id: 'option-0', poll_id: id }]);
    // Three counts belong to the first poll, back at two and one. The fourth is the single option
    // 'Yes' of the second poll.
    await textsOf('poll-option-count').toEqual(['2', '1', '0', '0']);
    // Draws were counted for this message alone, and `Frame` was not called again since it was
    // cleared, so the vote redrew only what lies below the frame.
    expect([Object.keys(takeDraws()), Frame.mock.calls]).toEqual([[id], []]);
  });

  // An unhandled rejection fails the whole Vitest run, so the second half of the title needs no
  // assertion of its own.
  test('tells of every refusal, and rejects nowhere', async () => {
    const { draw, notices, service } = await ask(
      { allow_answers: true, allow_user_suggested_options: true },
      { by: 'anna' },
    );
    // These three go on failing to the end of the test. Only `closePoll` keeps its `mend`, because
    // it is tried again.
    for (const name of ['castPollVote', 'addPollAnswer', 'addPollOption'] as const) service.fail(name);
    const mend = service.fail('closePoll');
    draw();
    await page.getByRole('radio').first().click();
    for (const label of ['Add a comment', 'Suggest an option']) {
      await button(label).click();
      // Nothing clicks into the field first, so this also relies on the dialog taking the focus
      // and on Enter sending the words.
      await userEvent.keyboard('Words{Enter}');
    }
    await button('End Vote').click();
    // The notices must come in the order of the presses above: vote, comment, suggestion, end.
    const failures = ['vote', 'answer', 'option', 'end'].map((what) => `api:poll:${what}:failed`);
    await expect.poll(notices).toEqual(failures);
    // The radio was checked ahead of the reply, and a refusal has to undo that.
    await expect.element(page.getByRole('radio').first()).not.toBeChecked();
    mend();
    await button('End Vote').click();
    // The earlier failures stay in the list, so the success is looked for among them.
    await expect.poll(notices).toContain('api:poll:end:success');
  });

  test('gives an app’s own content the poll, and its handlers the presses', async () => {
    const { context, draw, service } = await ask({ allow_answers: true });
    const onPress = vi.fn();
    const PollContent = () => (
      <>
        <Text>Our own</Text>
        <VoteButton onPress={onPress} option={{ id: 'option-0', text: 'Pizza' }} />
        <ViewResultsButton onPress={onPress} />
        <AddCommentButton onPress={onPress} />
      </>
    );
    draw(undefined, { components: { PollContent } });
    for (const control of [page.getByRole('radio'), button('View Results'), button('Add a comment')])
      await control.click();
    // Each handler is given the message and the poll, though `PollContent` itself receives no
    // props and the buttons take both from context.
    expect(onPress.mock.calls).toEqual([[context], [context], [context]]);
    // A handler replaces the built-in action: no modal opened and no vote was sent.
    expect([dialog.query(), service.callsOf('castPollVote')]).toEqual([null, []]);
  });

  test('stays the kit’s own where an app gives nothing in its place', async () => {
    // An explicit null counts as nothing given, so the card is drawn instead of an empty bubble.
    (await ask()).draw(undefined, { components: { PollContent: null } });
    await textsOf('poll-option-count').toEqual(['0', '0', '0']);
  });
});

test('an anonymous poll shows no face and no name, but for the user’s own comment', async () => {
  const { draw, id, polls } = await ask({ voting_visibility: 'anonymous' });
  for (const voter of ['anna', 'ben']) {
    polls.vote(id, voter, 'option-0');
    polls.comment(id, voter, 'Hm');
  }
  draw();
  await openModal('View Results');
  // One of these two votes is the user's own, and it is hidden like the other.
  await textsOf('poll-vote').toEqual([
    expect.stringMatching(/^Anonymous/),
    expect.stringMatching(/^Anonymous/),
  ]);
  // Searches the whole page, so the card behind the modal may show no faces either.
  expect(page.getByTestId('user-avatar').elements()).toEqual([]);
  await button('Close').click();
  await openModal('View 2 comments');
  // The newest comment comes first: ben's stands without a name, while anna's own is marked 'You'.
  await textsOf('poll-answer').toEqual([expect.stringMatching(/^HmAnonymous/), expect.stringMatching(/You/)]);
});

test('the results go by votes, and the whole list of one option follows them', async () => {
  const { draw, id, polls, service } = await ask();
  // Soup gets 30 votes and Pancakes 5, exactly as many as the results list for one option, so only
  // Soup is offered the full list.
  for (let voter = 0; voter < 30; voter++) polls.vote(id, `v${voter}`, 'option-1');
  for (let voter = 0; voter < 5; voter++) polls.vote(id, `w${voter}`, 'option-2');
  draw();
  await openModal('View Results');
  // The number in front is the place in the results and not the option's own: Pizza is asked first
  // but, without votes, becomes 'Option 3'.
  await textsOf('poll-results-item').toEqual([
    expect.stringMatching(/^Option 1Soup30 votes.*Show All$/),
    expect.stringMatching(/^Option 2Pancakes5 votes(?!.*Show All)/),
    'Option 3Pizza0 votes',
  ]);
  // Five of Soup's thirty voters and all five of Pancakes'.
  expect(page.getByTestId('poll-vote').elements()).toHaveLength(10);

  await button('Show All').click();
  const list = page.getByLabelText('Votes', { exact: true });
  const first = () => expect.poll(() => list.getByTestId('poll-vote').first().query()?.textContent);
  await first().toContain('v29');
  // Votes are unique in this poll, so a vote for another option takes v29 out of the open list and
  // leaves v28 on top.
  polls.vote(id, 'v29', 'option-0');
  await first().toContain('v28');
  // The other way round, a voter who changes to this option enters the list as its newest vote.
  polls.vote(id, 'w0', 'option-1');
  await first().toContain('w0');
  // The toolkit's list can miss its end after one jump, until it moves again.
  const callsAtEnd = () => {
    const votes = list.getByTestId('poll-vote');
    for (const vote of [votes.first(), votes.last()]) vote.element().scrollIntoView();
    return service.callsOf('queryPollVotes').length;
  };
  // One request for the first page and one for the page asked for at the end.
  await expect.poll(callsAtEnd).toBe(2);
});

test('only those who may ask for votes are offered all of them', async () => {
  const { draw, id, polls } = await ask(
    {},
    { props: { overrideOwnCapabilities: { queryPollVotes: false } } },
  );
  // Six votes are one more than the results list, so the missing capability alone can be what
  // withholds the button.
  for (let voter = 0; voter < 6; voter++) polls.vote(id, `v${voter}`, 'option-1');
  draw();
  await openModal('View Results');
  await expect.poll(() => page.getByTestId('poll-vote').elements()).toHaveLength(5);
  expect(button('Show All').query()).toBeNull();
});

test('a comment is changed from the list, in a dialog that starts from it and forgets what was cancelled', async () => {
  const { draw, id, polls } = await ask({ allow_answers: true });
  polls.comment(id, 'anna', 'Mine');
  polls.comment(id, 'ben', 'His');
  draw();
  await openModal('View 2 comments');
  const field = page.getByTestId('poll-input-dialog-field');
  await button('Update your comment').click();
  await expect.element(field).toHaveFocus();
  await field.fill('');
  // An emptied comment cannot be sent.
  await expect.element(button('Send')).toBeDisabled();
  await button('Cancel').click();
  await button('Update your comment').click();
  // The emptied text went with the cancelled dialog, and the new one starts again from the stored
  // comment.
  await expect.element(field).toHaveValue('Mine');
  await expect.element(field).toHaveFocus();
  await field.fill('Better');
  await button('Send').click();
  // Changing a comment makes it the latest, so anna's older one now stands above ben's.
  await textsOf('poll-answer').toEqual([expect.stringMatching(/^Better/), expect.stringMatching(/^His/)]);
});

// React events bubble along the component tree, even out of a portal, so a press inside the modal
// could reach the message that drew it. A left click, a right click and a vote are tried.
test('what is done in a poll’s modal is not taken for a press on its message', async () => {
  const onPressMessage = vi.fn();
  const onLongPressMessage = vi.fn();
  const { draw } = await ask({ options: SEVEN }, { props: { onLongPressMessage, onPressMessage } });
  draw(<MessageList />);
  await button('+2 More Options').click();
  await dialog.getByText('Question').click();
  await dialog.getByText('Question').click({ button: 'right' });
  // 'G' is the seventh option and not on the card, so this vote can only be cast in the modal.
  await dialog.getByRole('radio', { name: 'G' }).click();
  await expect.element(dialog.getByRole('radio', { name: 'G' })).toBeChecked();
  expect([onPressMessage.mock.calls, onLongPressMessage.mock.calls]).toEqual([[], []]);
});

/**
 * The hook finds its poll through the context, hence the wrapper. A limit of 2 makes three
 * comments take two pages.
 */
const renderComments = (context: PollContextValue, options: RenderOptions) =>
  renderHook(() => usePollAnswersPagination({ paginationParams: { options: { limit: 2 } } }), {
    ...options,
    wrapper: ({ children }) => <PollContextProvider value={context}>{children}</PollContextProvider>,
  });

test('pages of comments come one at a time, survive a failure and bring back nothing that went meanwhile', async () => {
  const { context, id, options, polls, service } = await ask();
  for (const author of ['ben', 'rose', 'otto']) polls.comment(id, author, author);
  // Comments are kept among the poll's votes. Waiting here keeps their events from arriving after
  // the hook has started.
  await expect.poll(() => context.poll.data.votes).toHaveLength(3);
  const failure = new RequestError('No.', 500);
  const mend = service.fail('queryPollVotes', failure);
  const { result } = renderComments(context, options);
  const listed = () => result.current.pollAnswers.map(({ answer_text }) => answer_text);
  // A failed first page leaves `hasNextPage` true, so `loadMore` can try again.
  await expect
    .poll(() => result.current)
    .toMatchObject({ error: failure, hasNextPage: true, loading: false });
  mend();

  // A true first page, fetched early and delivered late: it holds the comments of otto and rose as
  // they were before the changes below.
  const page = await context.poll.queryAnswers({ options: { limit: 2 } });
  const stale = Promise.withResolvers<typeof page>();
  // Only the next call gets the delayed page. Later ones go through to the service.
  const query = vi.spyOn(context.poll, 'queryAnswers').mockReturnValueOnce(stale.promise);
  const load = result.current.loadMore();
  // The second one does not wait for the page.
  await result.current.loadMore();
  // While the page is under way one comment goes, one is reworded and a plain vote comes in. Of
  // these only the reworded comment may be listed.
  polls.takeBack(id, 'otto');
  polls.comment(id, 'rose', 'reworded');
  polls.vote(id, 'zoe', 'option-0');
  await expect.poll(listed).toEqual(['reworded']);
  // The late page must neither bring otto's comment back nor put rose's old words over the new
  // ones.
  stale.resolve({ ...page, next: '1' });
  await load;
  // The second `loadMore` returned without sending a request of its own.
  expect(query).toHaveBeenCalledOnce();
  await result.current.loadMore();
  await expect.poll(listed).toEqual(['reworded', 'ben']);
  // The error of the first attempt is still reported after later pages have come, so it does not
  // tell whether the latest request failed.
  expect(result.current).toMatchObject({ error: failure, hasNextPage: false, next: null });
});

test.each(['before', 'after'])(
  'comments whose request fails %s the connection is back come all the same',
  async (moment) => {
    const { client, context, id, options, polls } = await ask();
    polls.comment(id, 'ben', 'His');
    await expect.poll(() => context.poll.data.votes).toHaveLength(1);
    const lost = Promise.withResolvers<never>();
    vi.spyOn(context.poll, 'queryAnswers').mockReturnValueOnce(lost.promise);
    const { result } = renderComments(context, options);
    // In the other case the request is still pending when the connection returns, and its failure
    // comes only afterwards. The comments must be asked for again in both.
    if (moment === 'before') {
      lost.reject(new Error('Lost.'));
      await expect.poll(() => result.current.error).toBeDefined();
    }
    client.emit({ type: 'connection.recovered' });
    // Does nothing in the 'before' case, since a settled promise ignores further calls.
    lost.reject(new Error('Lost.'));
    await expect.poll(() => result.current.pollAnswers).toMatchObject([{ answer_text: 'His' }]);
  },
);

// An anonymous poll must not tell who voted for what, so its line stays at the question.
test.each<[PollPlan, string[]]>([
  [{}, ['Ben Berg voted: Soup', 'You voted: Pizza']],
  [{ voting_visibility: 'anonymous' }, ['Dinner?', 'Dinner?']],
])('the chat list’s line of %o follows the votes', async (plan, [afterBen, afterAnna]) => {
  const { channel, context, draw, id, polls } = await ask({ ...plan, name: 'Dinner?' });
  draw(<ChannelPreviewMessage channel={channel} lastMessage={context.message} />);
  await textsOf('channel-preview-message').toEqual(['Dinner?']);
  polls.vote(id, 'ben', 'option-1');
  await textsOf('channel-preview-message').toEqual([afterBen]);
  await context.poll.castVote('option-0');
  // The anonymous line reads the same before and after this vote, so the text alone would pass too
  // early.
  await expect.poll(() => context.poll.data.votes).toHaveLength(2);
  await textsOf('channel-preview-message').toEqual([afterAnna]);
});
