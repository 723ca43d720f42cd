/*
 * Tests the form that creates a poll, in a real browser and against a service whose calls can be
 * held back, made to fail and read afterwards. The cases cover what is sent, what becomes of the
 * form when a request fails or comes late, the limits on votes, doubled options, and a screen that
 * switches to another chat. A last group drags options by their handles and compares the order in
 * the draft with the places on the screen. Most cases start from `openForm`, which fills in the
 * question and the given options.
 */
import { useLayoutEffect, useState } from 'react';
import { page, userEvent } from 'vitest/browser';
import { directCid } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import { Channel } from '../../channel/screen/Channel';
import { MessageComposer } from '../../composer/MessageComposer';
import { renderComposer } from '../../composer/testing/renderComposer';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { openChannel, render } from '../../testing';
import { CreatePoll } from './CreatePoll';
import { DEFAULT_OPTION_GAP } from './CreatePollContentContext';

/**
 * Locators search the page anew at each use, so these constants stay valid when the form closes
 * and opens again.
 */
const title = page.getByRole('heading', { name: 'Create Poll' });
const submit = page.getByTestId('create-poll-submit-button');
const limit = page.getByTestId('max-votes-input');
const fields = page.getByTestId('create-poll-option-input');
const flip = (name: string) => page.getByRole('switch', { name }).click();

/**
 * Opens the form through the composer's context and fills the options in order. A further field
 * appears once the last one has text, so `nth(at)` finds its field as the loop moves on. `draft`
 * is a function because the composer's state changes: each call reads the latest value.
 */
async function openForm(...options: string[]) {
  const view = await renderComposer();
  const open = () => view.kit.openPollCreationDialog?.({ sendMessage: view.kit.sendMessage });
  open();
  await page.getByTestId('create-poll-question').fill('Where to?');
  for (const [at, text] of options.entries()) await fields.nth(at).fill(text);
  const draft = () => view.composer.pollComposer.state.getLatestValue().data;
  return { ...view, draft, open };
}

/**
 * Keeps an expected error out of the test's output and returns the spy, so that the test can check
 * what was logged. The real console comes back when the test ends, even a failing one.
 */
function silenceErrors() {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  return logged;
}

test('the form sends one poll with its rules, however often submit is pressed', async () => {
  const { service } = await openForm('Sea', 'Hills');
  for (const name of [
    'Multiple votes',
    'Limit votes per person',
    'Anonymous voting',
    'Suggest an option',
    'Add a comment',
  ])
    await flip(name);
  // The limit starts at 2 when its switch goes on, so one step gives the 3 expected below.
  await page.getByTestId('max-votes-increment').click();
  // Holding the answer keeps the first request pending, so the second press falls into the time in
  // which a doubled poll could arise.
  const release = service.hold('createPoll');
  await submit.click();
  await submit.click();
  release();
  await expect.element(title).not.toBeInTheDocument();
  // The rest of the calls is compared with an empty list, which proves that one poll was created.
  // The empty field that trails the options must not appear among them.
  const [created, ...others] = service.callsOf('createPoll');
  expect([created?.poll, others]).toEqual([
    {
      allow_answers: true,
      allow_user_suggested_options: true,
      enforce_unique_vote: false,
      max_votes_allowed: 3,
      name: 'Where to?',
      options: ['Sea', 'Hills'],
      voting_visibility: 'anonymous',
    },
    [],
  ]);
  // The message has to carry the id of the very poll that was created.
  expect(service.callsOf('sendMessage')).toMatchObject([{ content: { poll_id: created?.id } }]);
});

test('a refused poll leaves the form as it was and says so; closing empties it', async () => {
  const logged = silenceErrors();
  const { draft, open, service } = await openForm('Sea');
  // The failure is set after the form is open, so it hits the submit and not the setup.
  service.fail('createPoll');
  await submit.click();
  await expect.element(page.getByRole('dialog').getByText(/The poll could not be created/)).toBeVisible();
  expect(logged.mock.calls[0]?.[0]).toBe('Error creating a poll and sending a message:');
  await expect.element(fields.first()).toHaveValue('Sea');

  await page.getByTestId('create-poll-close-button').click();
  await expect.element(title).not.toBeInTheDocument();
  // Opened a second time to show that closing has emptied the draft: the question is blank and one
  // empty option remains.
  open();
  await expect.element(submit).toBeDisabled();
  expect(draft()).toMatchObject({ name: '', options: [{ text: '' }] });
});

test('a poll that is created after its form was closed is not sent, and rides on no text', async () => {
  const { client, composer, service } = await openForm('Sea');
  // The order is the point: submit, close, and only then let the answer through.
  const release = service.hold('createPoll');
  await submit.click();
  await userEvent.keyboard('{Escape}');
  await expect.element(title).not.toBeInTheDocument();
  release();
  // Waits until the client knows the poll. Without this the check that nothing was sent would pass
  // simply because the answer had not arrived.
  await expect.poll(() => client.polls.fromState(service.callsOf('createPoll')[0]?.id)).toBeDefined();
  // Nothing sendable may remain in the composer, or the poll would go out with the next text.
  expect([composer.hasSendableData, service.callsOf('sendMessage')]).toEqual([false, []]);
});

test('the limit steps between 2 and 10, is corrected when left, and goes with its switch', async () => {
  const { draft } = await openForm();
  await flip('Multiple votes');
  await flip('Limit votes per person');
  await expect.element(limit).toHaveFocus();
  await expect.element(page.getByTestId('max-votes-decrement')).toBeDisabled();
  // A typed 12 is accepted while the field has the focus, and only stops the increment. One step
  // down gives 11, still too high, and leaving the field corrects it to 10.
  await limit.fill('12');
  await expect.element(page.getByTestId('max-votes-increment')).toBeDisabled();
  await page.getByTestId('max-votes-decrement').click();
  await expect.element(limit).toHaveValue('11');
  await userEvent.keyboard('{Tab}');
  await expect.element(limit).toHaveValue('10');
  // An empty field counts as 0 for the step, so the increment gives 1. That is below the least
  // limit of 2 and stands as long as the field is not left.
  await limit.fill('');
  await page.getByTestId('max-votes-increment').click();
  await expect.element(limit).toHaveValue('1');
  // Turning several votes off and on again has to clear the limit, not bring the old one back.
  await flip('Multiple votes');
  await flip('Multiple votes');
  expect(draft()).toMatchObject({ enforce_unique_vote: false, max_votes_allowed: '' });
});

test('a doubled option is named and stops the form until it is removed', async () => {
  // The two differ only in case, which still counts as the same option.
  await openForm('Sea', 'sea');
  await expect.element(page.getByText('Option already exists')).toBeVisible();
  await expect.element(submit).toBeDisabled();
  await page.getByTestId('create-poll-option-remove').first().click();
  await expect.element(submit).toBeEnabled();
  await expect.element(fields.first()).toHaveValue('sea');
});

test('an app may send the poll in its own way, and empty the composer itself', async () => {
  const { channel, options, service } = await openChannel();
  const closePollCreationDialog = vi.fn();
  // This sender empties the composer before the form has finished its own work. The form still has
  // to close, and exactly once.
  const sendMessage = async () => channel.messageComposer.clear();
  render(<CreatePoll {...{ closePollCreationDialog, sendMessage }} />, options);
  await page.getByTestId('create-poll-question').fill('Where to?');
  await fields.first().fill('Sea');
  await submit.click();
  await expect.poll(() => closePollCreationDialog.mock.calls).toHaveLength(1);
  expect(service.callsOf('createPoll')).toHaveLength(1);
});

describe('in a screen that changes its chat', () => {
  // Renders a screen that can swap its channel, with the poll form already open in the first one.
  // `kit` gives the test access to the context from outside React.
  async function openScreen() {
    const { channel, client, open, service } = await openChannel();
    const other = await open(directCid('ben'));
    const kit = {} as ReturnType<typeof useMessageInputContext> & { show: (chat: typeof channel) => void };
    const onShow = vi.fn();
    // Copies the context into `kit` on each render, so its functions belong to the chat shown
    // last. It returns undefined, which draws nothing.
    const Kit = () => void Object.assign(kit, useMessageInputContext());
    function Screen() {
      const [shown, show] = useState(channel);
      kit.show = show;
      // Runs in the commit that shows the new chat, before the passive effects of that switch. The
      // second test below uses this moment to let its answer in.
      useLayoutEffect(() => void onShow(shown), [shown]);
      return (
        <Channel channel={shown}>
          <Kit />
          <MessageComposer />
        </Channel>
      );
    }
    render(<Screen />, { client });
    kit.openPollCreationDialog?.({ sendMessage: kit.sendMessage });
    await page.getByTestId('create-poll-question').fill('Where to?');
    return { kit, onShow, other, service };
  }

  test('the form starts afresh, and shows no rule that will not hold', async () => {
    const { kit, other } = await openScreen();
    await flip('Anonymous voting');
    // The question and the switches must both be reset: a switch left on would promise a rule that
    // the new chat's poll does not have.
    kit.show(other);
    await expect.element(page.getByTestId('create-poll-question')).toHaveValue('');
    await expect.element(page.getByRole('switch', { name: 'Anonymous voting' })).not.toBeChecked();
  });

  test('a poll that is created at that very moment sends nothing of what is written in the other', async () => {
    const { kit, onShow, other, service } = await openScreen();
    // The other chat already holds an unfinished text, which would be lost or sent if the late
    // poll were taken for its own.
    other.messageComposer.textComposer.load({ text: 'Half a th' });
    await fields.first().fill('Sea');
    const release = service.hold('createPoll');
    await submit.click();
    // Replaces the spy's empty body after the first draw, so it acts on the switch alone. It
    // releases the answer and then blocks the thread for 20 ms.
    onShow.mockImplementation(() => {
      release();
      // After so long a draw the answer comes in before the last effects have run.
      for (const end = performance.now() + 20; performance.now() < end; );
    });
    kit.show(other);
    await expect.element(page.getByTestId('create-poll-question')).toHaveValue('');
    await expect.poll(() => service.callsOf('createPoll')).toHaveLength(1);
    // The unfinished text is untouched, and no message went out in either chat.
    expect([other.messageComposer.textComposer.text, service.callsOf('sendMessage')]).toEqual([
      'Half a th',
      [],
    ]);
  });
});

describe('dragging', () => {
  const handles = page.getByTestId('create-poll-option-handle');
  // Gives the centre in viewport coordinates as of the call: a handle at x 10 with a width of 20
  // yields 20. Take it again after rows have moved.
  const middleOf = (at: number) => {
    const { height, width, x, y } = handles.nth(at).element().getBoundingClientRect();
    return [x + width / 2, y + height / 2] as const;
  };

  /** Rows spring to their places, and beyond: a point that is taken on the way lies on no row. */
  async function comeToRest() {
    // Counts the looks in a row at which each row was in its place, and starts over at the first
    // that finds one off. A single look is not enough, as a row that springs past its place
    // crosses it on the way.
    let calmLooks = 0;
    const look = () => {
      const rows = page.getByTestId('create-poll-option').elements() as HTMLElement[];
      const isInPlace = (row: HTMLElement, at: number) =>
        Math.abs(row.offsetTop - at * (row.offsetHeight + DEFAULT_OPTION_GAP)) <= 1;
      // Row `at` belongs at `at` times a row's height plus the gap: with rows of 48 and a gap of 8
      // the third one should lie at 112, give or take 1.
      calmLooks = rows.every(isInPlace) ? calmLooks + 1 : 0;
      return calmLooks;
    };
    // Passes at the fourth calm look in a row.
    await expect.poll(look).toBeGreaterThan(3);
  }

  // Returns a reader of the option texts in the draft. With three options filled it gives four
  // entries, the last one empty.
  async function openList() {
    const { draft } = await openForm('Sea', 'Hills', 'Home');
    // A new screen takes no press in its first moment, which a click waits for and a drag does not.
    await fields.first().click();
    await comeToRest();
    return () => draft().options.map(({ text }) => text);
  }

  test.each(['mouse', 'finger'] as const)('an option goes to another place by %s', async (pointer) => {
    const texts = await openList();
    // Taken before the drag, as the place in which the moved option has to end up.
    const [x, y] = middleOf(2);
    // Aims 10 pixels beyond the middle of the third handle, so that the row clearly passes it. The
    // callback runs while the option is held, when the draft must still have its old order.
    await drag(pointer, middleOf(0), [x, y + 10], () =>
      expect(texts()).toEqual(['Sea', 'Hills', 'Home', '']),
    );
    await expect.poll(texts).toEqual(['Hills', 'Home', 'Sea', '']);
    // The draft changes at once but the rows need time to settle, hence the polling. In the end
    // the third handle is back where it was, less than a pixel off.
    await expect.poll(() => Math.abs(middleOf(2)[1] - y)).toBeLessThan(1);
    // Typing into the third field must change the moved option, which shows that fields and draft
    // follow the same order.
    await fields.nth(2).fill('Seaside');
    expect(texts()).toEqual(['Hills', 'Home', 'Seaside', '']);
  });

  test('one that is removed on the way leaves the others to be dragged', async () => {
    const texts = await openList();
    const removeFirst = () => {
      // Clicked through the DOM, because the pointer is busy with the drag and a normal click
      // would move it.
      (page.getByTestId('create-poll-option-remove').first().element() as HTMLElement).click();
      return expect.poll(texts).toEqual(['Hills', 'Home', '']);
    };
    // The dragged option is the one that disappears, so the drag ends without a row to drop.
    await drag('mouse', middleOf(0), middleOf(1), removeFirst);
    await comeToRest();
    // Measured again once the rows are at rest, since the removal has shifted them. The second
    // drag then shows that nothing of the interrupted one is left behind.
    const [x, y] = middleOf(1);
    await drag('mouse', middleOf(0), [x, y + 10]);
    await expect.poll(texts).toEqual(['Home', 'Hills', '']);
  });
});
