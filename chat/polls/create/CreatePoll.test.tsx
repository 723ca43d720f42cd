import { page, userEvent } from 'vitest/browser';
import { directCid } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import { Channel } from '../../channel/screen/Channel';
import { MessageComposer } from '../../composer/MessageComposer';
import { renderComposer } from '../../composer/testing/renderComposer';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { openChannel, render } from '../../testing';

const title = page.getByRole('heading', { name: 'Create Poll' });
const submit = page.getByTestId('create-poll-submit-button');
const limit = page.getByTestId('max-votes-input');
const fields = page.getByTestId('create-poll-option-input');
const flip = (name: string) => page.getByRole('switch', { name }).click();

async function openForm(...options: string[]) {
  const view = await renderComposer();
  const open = () => view.kit.openPollCreationDialog?.({ sendMessage: view.kit.sendMessage });
  open();
  await page.getByTestId('create-poll-question').fill('Where to?');
  for (const [at, text] of options.entries()) await fields.nth(at).fill(text);
  const draft = () => view.composer.pollComposer.state.getLatestValue().data;
  return { ...view, draft, open };
}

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
  await page.getByTestId('max-votes-increment').click();
  const release = service.hold('createPoll');
  await submit.click();
  await submit.click();
  release();
  await expect.element(title).not.toBeInTheDocument();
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
  expect(service.callsOf('sendMessage')).toMatchObject([{ content: { poll_id: created?.id } }]);
});

test('a refused poll leaves the form as it was and says so; closing empties it', async () => {
  const logged = silenceErrors();
  const { draft, open, service } = await openForm('Sea');
  service.fail('createPoll');
  await submit.click();
  await expect.element(page.getByRole('dialog').getByText(/The poll could not be created/)).toBeVisible();
  expect(logged.mock.calls[0]?.[0]).toBe('Error creating a poll and sending a message:');
  await expect.element(fields.first()).toHaveValue('Sea');

  await page.getByTestId('create-poll-close-button').click();
  await expect.element(title).not.toBeInTheDocument();
  open();
  await expect.element(submit).toBeDisabled();
  expect(draft()).toMatchObject({ name: '', options: [{ text: '' }] });
});

test('a poll that is created after its form was closed is not sent, and rides on no text', async () => {
  const { client, composer, service } = await openForm('Sea');
  const release = service.hold('createPoll');
  await submit.click();
  await userEvent.keyboard('{Escape}');
  await expect.element(title).not.toBeInTheDocument();
  release();
  await expect.poll(() => client.polls.fromState(service.callsOf('createPoll')[0]?.id)).toBeDefined();
  expect([composer.hasSendableData, service.callsOf('sendMessage')]).toEqual([false, []]);
});

test('the limit steps between 2 and 10, is corrected when left, and goes with its switch', async () => {
  const { draft } = await openForm();
  await flip('Multiple votes');
  await flip('Limit votes per person');
  await expect.element(limit).toHaveFocus();
  await expect.element(page.getByTestId('max-votes-decrement')).toBeDisabled();
  await limit.fill('12');
  await expect.element(page.getByTestId('max-votes-increment')).toBeDisabled();
  await page.getByTestId('max-votes-decrement').click();
  await expect.element(limit).toHaveValue('9');
  await flip('Multiple votes');
  await flip('Multiple votes');
  expect(draft()).toMatchObject({ enforce_unique_vote: false, max_votes_allowed: '' });
});

test('a doubled option is named and stops the form until it is removed', async () => {
  await openForm('Sea', 'sea');
  await expect.element(page.getByText('Option already exists')).toBeVisible();
  await expect.element(submit).toBeDisabled();
  await page.getByTestId('create-poll-option-remove').first().click();
  await expect.element(submit).toBeEnabled();
  await expect.element(fields.first()).toHaveValue('sea');
});

test('in a screen that changes its chat the form starts afresh, and shows no rule that will not hold', async () => {
  const { channel, client, open } = await openChannel();
  const other = await open(directCid('ben'));
  const kit = {} as ReturnType<typeof useMessageInputContext>;
  const Kit = () => void Object.assign(kit, useMessageInputContext());
  const screenOf = (shown: typeof channel) => (
    <Channel channel={shown}>
      <Kit />
      <MessageComposer />
    </Channel>
  );
  const { rerender } = render(screenOf(channel), { client });
  kit.openPollCreationDialog?.({ sendMessage: kit.sendMessage });
  await page.getByTestId('create-poll-question').fill('Where to?');
  await flip('Anonymous voting');
  rerender(screenOf(other));
  await expect.element(page.getByTestId('create-poll-question')).toHaveValue('');
  await expect.element(page.getByRole('switch', { name: 'Anonymous voting' })).not.toBeChecked();
});

describe('dragging', () => {
  const handles = page.getByTestId('create-poll-option-handle');
  const middleOf = (at: number) => {
    const { height, width, x, y } = handles.nth(at).element().getBoundingClientRect();
    return [x + width / 2, y + height / 2] as const;
  };

  async function openList() {
    const { draft } = await openForm('Sea', 'Hills', 'Home');
    await handles.nth(2).hover();
    return () => draft().options.map(({ text }) => text);
  }

  test.each(['mouse', 'finger'] as const)('an option goes to another place by %s', async (pointer) => {
    const texts = await openList();
    const [x, y] = middleOf(2);
    await drag(pointer, middleOf(0), [x, y + 10], () =>
      expect(texts()).toEqual(['Sea', 'Hills', 'Home', '']),
    );
    await expect.poll(texts).toEqual(['Hills', 'Home', 'Sea', '']);
    await expect.poll(() => Math.abs(middleOf(2)[1] - y)).toBeLessThan(1);
    await fields.nth(2).fill('Seaside');
    expect(texts()).toEqual(['Hills', 'Home', 'Seaside', '']);
  });

  test('one that is removed on the way leaves the others to be dragged', async () => {
    const texts = await openList();
    const removeFirst = () => {
      (page.getByTestId('create-poll-option-remove').first().element() as HTMLElement).click();
      return expect.poll(texts).toEqual(['Hills', 'Home', '']);
    };
    await drag('mouse', middleOf(0), middleOf(1), removeFirst);
    const [x, y] = middleOf(1);
    await drag('mouse', middleOf(0), [x, y + 10]);
    await expect.poll(texts).toEqual(['Home', 'Hills', '']);
  });
});
