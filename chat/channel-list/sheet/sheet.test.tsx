/*
 * Runs the chat list in a real browser against a fake service and works its action sheet as a user
 * would, by right click, menu key, swipe and press. `setUp` renders the list and adds helpers that
 * open the sheet, choose an action and swipe a row. The tests then look at the labels in the
 * sheet, the notices, the list and the calls that reached the service.
 */
import { flushSync } from 'react-dom';
import { Button } from 'react-native';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { directCid } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import { renderChannelList } from '../../testing';
import { AFTER_CLOSE_MS } from '../../ui/bottom-sheet/useBottomSheet';
import type { ChannelPreviewViewProps } from '../row/ChannelPreviewView';
import { useOpenChannelSheet } from './ChannelSheetProvider';

const sheet = page.getByTestId('bottom-sheet');
const notice = page.getByTestId('notification');
const alert = page.getByRole('alertdialog');
const button = (name: string) => page.getByRole('button', { exact: true, name });
/**
 * Gives the texts of the sheet's buttons in the order of the document. A button without text
 * yields an empty array, which `flatMap` drops.
 */
const labels = () =>
  sheet
    .getByRole('button')
    .elements()
    .flatMap(({ textContent }) => textContent || []);

async function setUp(options?: Parameters<typeof renderChannelList>[0]) {
  const list = await renderChannelList(options);
  // The rows arrive after the first render, and the helpers need them in place.
  await expect.poll(list.titles).toHaveLength(4);
  const openSheet = async (title: string) => {
    await list.row(title).click({ button: 'right' });
    await expect.element(sheet).toBeVisible();
  };
  // Goes through the whole choice, with the answer to the question where the action asks one. It
  // ends only when the sheet has left the document, so that a second call cannot find the old one.
  const choose = async (title: string, label: string, answer?: string) => {
    await openSheet(title);
    await button(label).click();
    if (answer) await alert.getByRole('button', { exact: true, name: answer }).click();
    await expect.element(sheet).not.toBeInTheDocument();
  };
  const swipe = (title: string) => {
    // Drags leftwards by 250 pixels, at a height 30 pixels below the row's top edge.
    const y = list.row(title).element().getBoundingClientRect().top + 30;
    return drag('mouse', [350, y], [100, y]);
  };
  return { ...list, choose, openSheet, swipe };
}

it('an app’s own row selects its chat and opens its actions', async () => {
  const onSelect = vi.fn();
  const ChannelPreview = ({ channel, onSelect: select }: ChannelPreviewViewProps) => {
    const open = useOpenChannelSheet();
    return (
      <>
        <Button onPress={() => select?.(channel)} title={`Open ${channel.id}`} />
        <Button onPress={() => open?.({ channel })} title={`Actions of ${channel.id}`} />
      </>
    );
  };
  const { client } = await renderChannelList({ components: { ChannelPreview }, props: { onSelect } });
  const cid = directCid('ben');
  // A cid is the type and the id joined by a colon, and the buttons above are named by the id
  // alone.
  const [, id] = cid.split(':');
  await button(`Open ${id}`).click();
  expect(onSelect).toHaveBeenCalledWith(client.channelManager.get(cid));
  await button(`Actions of ${id}`).click();
  await expect.poll(labels).toContain('Delete Chat');
});

describe('a swiped row', () => {
  it('mutes its chat and shuts', async () => {
    const { row, swipe } = await setUp();
    await swipe('Family');
    await button('Mute Group').click();
    await expect.element(notice.getByText('Channel muted')).toBeVisible();
    await expect.element(row('Family').getByTestId('channel-preview-muted-icon')).toBeVisible();
    await expect.element(page.getByTestId('swipe-action-mute')).not.toBeInTheDocument();
  });

  it('opens the sheet, stays open behind it, and takes the next press on another row', async () => {
    const onSelect = vi.fn();
    const { row, swipe } = await setUp({ props: { onSelect } });
    await swipe('Ben Berg');
    await page.getByTestId('swipe-action-openSheet').click();
    // Opened from the swipe, the sheet has no "Mute Chat", which it does offer when opened by a
    // right click.
    await expect.poll(labels).toEqual(['Pin Chat', 'Mute User', 'Block User', 'Leave Chat', 'Delete Chat']);
    await expect.element(sheet.getByText('Online')).toBeVisible();
    await page.getByTestId('bottom-sheet-backdrop').click({ position: { x: 10, y: 10 } });
    await expect.element(sheet).not.toBeInTheDocument();

    // The first press only shuts the swiped row, so nothing is selected. The second finds no open
    // row and selects.
    await row('Family').click();
    expect(onSelect).not.toHaveBeenCalled();
    await expect.element(page.getByTestId('swipe-action-mute')).not.toBeInTheDocument();
    await row('Family').click();
    expect(onSelect).toHaveBeenCalledOnce();
  });
});

describe('the sheet', () => {
  it("opens by the menu key with the swipe's actions too, and offers deleting only to the creator", async () => {
    const { row } = await setUp();
    row('Summer trip').element().focus();
    await userEvent.keyboard('{ContextMenu}');
    // No "Delete Group" here, because the user did not create this group.
    await expect.poll(labels).toEqual(['Mute Group', 'Pin Group', 'Leave Group']);
    await expect.element(sheet.getByText(/^3 members, \d online$/)).toBeVisible();
  });

  it('begins its second line under the name, also from right to left', async () => {
    document.dir = 'rtl';
    // The direction belongs to the whole document, so it would leak into later tests if it stayed.
    onTestFinished(() => document.documentElement.removeAttribute('dir'));
    const { openSheet } = await setUp();
    await openSheet('Family');
    // Measures the letters through a range, since the box of a text can be wider than what is
    // written in it. From right to left, a line starts at its right edge.
    const startOf = (text: Locator) => {
      const letters = document.createRange();
      letters.selectNodeContents(text.element());
      return letters.getBoundingClientRect().right;
    };
    const name = sheet.getByTestId('channel-preview-title');
    expect(startOf(sheet.getByText(/online$/))).toBeCloseTo(startOf(name), 0);
  });

  it('goes when its chat is deleted elsewhere', async () => {
    const { openSheet, service } = await setUp();
    await openSheet('Ben Berg');
    // Removes the chat at the service, without any action in the sheet.
    service.removeChat(directCid('ben'));
    await expect.element(sheet).not.toBeInTheDocument();
  });

  it('is not shut by the late close of the sheet before it', async () => {
    const { openSheet, service } = await setUp();
    await openSheet('Ben Berg');
    // Holds back the pause between the end of the closing slide and `onClose`.
    const held: (() => void)[] = [];
    // Taken before the spy is set, so that timers of other lengths still run.
    const startTimer = window.setTimeout.bind(window);
    // Only timers of exactly `AFTER_CLOSE_MS` are held. `push` returns the new length, at least 1,
    // so `&& 0` makes 0 the timer's id.
    const timers = vi
      .spyOn(window, 'setTimeout')
      .mockImplementation(((run: () => void, ms?: number) =>
        ms === AFTER_CLOSE_MS ? held.push(run) && 0 : startTimer(run, ms)) as typeof setTimeout);
    await page.getByTestId('bottom-sheet-backdrop').click({ position: { x: 10, y: 10 } });
    await expect.poll(() => held).not.toEqual([]);
    // From here on new timers are real again, and only the callbacks already in `held` are late.
    timers.mockRestore();
    // Takes the first sheet away with its chat while its `onClose` is still waiting.
    service.removeChat(directCid('ben'));
    await expect.element(sheet).not.toBeInTheDocument();

    await openSheet('Family');
    // Runs the late close and renders its effect at once, so that the labels are read after it. A
    // close that cleared whatever request is current would leave them empty.
    flushSync(() => {
      for (const run of held) run();
    });
    expect(labels()).toContain('Pin Group');
  });

  it('does nothing when the question is answered with "Cancel"', async () => {
    const { choose, service } = await setUp();
    await choose('Ben Berg', 'Delete Chat', 'Cancel');
    expect(service.callsOf('deleteChannel')).toEqual([]);
  });

  it('gives the focus back to the row after a question that outlasted it', async () => {
    const { row } = await setUp();
    row('Ben Berg').element().focus();
    await userEvent.keyboard('{ContextMenu}');
    await button('Leave Chat').click();
    // The sheet has to be gone while the question still stands, else Escape would not show where
    // the focus goes in that case.
    await expect.element(sheet).not.toBeInTheDocument();
    await userEvent.keyboard('{Escape}');
    await expect.element(row('Ben Berg')).toHaveFocus();
  });

  it.each([
    {
      label: 'Pin Chat',
      call: 'updateMembership',
      failed: 'Failed to update channel pinned status',
      done: 'Channel pinned',
      undo: ['Unpin Chat', 'Channel unpinned'],
    },
    {
      label: 'Mute Chat',
      call: 'updateMembership',
      failed: 'Failed to update channel mute status',
      done: 'Channel muted',
      undo: ['Unmute Chat', 'Channel unmuted'],
    },
    {
      label: 'Mute User',
      call: 'setUserMuted',
      failed: 'Error muting a user ...',
      done: 'Ben Berg has been muted',
      undo: ['Unmute User', 'Ben Berg has been unmuted'],
    },
    {
      label: 'Block User',
      answer: 'Block',
      call: 'setBlocked',
      failed: 'Failed to block user',
      done: 'User blocked',
      undo: ['Unblock User', 'User unblocked'],
    },
    {
      label: 'Leave Chat',
      answer: 'Leave',
      call: 'removeMembers',
      failed: 'Failed to leave channel',
      done: 'Left channel',
    },
    {
      label: 'Delete Chat',
      answer: 'Delete',
      call: 'deleteChannel',
      failed: 'Failed to delete channel',
      done: 'Channel deleted',
    },
  ] as const)(
    '$label: a failure changes nothing, and a success shows',
    async ({ answer, call, done, failed, label, undo }) => {
      // Each case chooses the same label twice, first failing and then succeeding. The second
      // choice finds the label only if the failure has left the state as it was.
      const { choose, client, service, titles } = await setUp();
      // On a busy machine a notice could run out before it is looked for.
      vi.spyOn(client.notifications, 'startTimeout').mockImplementation(() => {});
      const sees = (text: string) =>
        expect.element(notice.getByText(text, { exact: true }).first()).toBeVisible();

      const mend = service.fail(call);
      await choose('Ben Berg', label, answer);
      await sees(failed);
      mend();
      await choose('Ben Berg', label, answer);
      await sees(done);

      // Leaving and deleting have no way back: the chat drops out of the list and three remain.
      if (!undo) return expect.poll(titles).toEqual(['Family', 'Grandma Rose', 'Summer trip']);
      // The label has turned into its opposite, and undoing asks no question, not even for a
      // block.
      await choose('Ben Berg', undo[0]);
      await sees(undo[1]);
    },
  );
});
