/*
 * Drives the channel details screen, its forms and its lists in a browser against a test chat
 * service. The helper open connects a client, adds a small group chat and returns draw, which
 * renders a piece inside the details context of the chosen channel. The tests then press and type
 * as a user would and steer the service: hold keeps an answer back until its release is called,
 * and fail makes a request fail until the function it returns is called. Together they let a test
 * look at the state before an answer and after it.
 */
import { type ReactNode, useState } from 'react';
import { Linking } from 'react-native';
import { onTestFinished } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { nowNs } from '../../clients/chat';
import {
  directCid,
  FAMILY_CID,
  makeAttachment,
  makeMessage,
  makePickedFile,
  minutesAgo,
} from '../../clients/chat/testing';
import { painted } from '../../testing/painted';
import { connectClient, givePhone, type RenderOptions, render, renderHook } from '../testing';
import { ChannelEditDetailsForm } from './edit/ChannelEditDetailsForm';
import { useFileAttachmentListSections } from './lists/entries';
import { FileAttachmentList } from './lists/FileAttachmentList';
import { MediaList } from './lists/MediaList';
import { PinnedMessageList } from './lists/PinnedMessageList';
import { ChannelAddMembersButton } from './members/ChannelAddMembersForm';
import { ChannelMemberItem } from './members/ChannelMemberItem';
import { ChannelMemberList } from './members/ChannelMemberList';
import { ChannelDetails } from './screen/ChannelDetails';
import { ChannelDetailsActionsSection } from './screen/ChannelDetailsActionsSection';
import { ChannelDetailsNavigationSection } from './screen/ChannelDetailsNavigationSection';
import { ChannelDetailsContextProvider, useChannelDetailsContext } from './state/ChannelDetailsContext';

const { file, image, link, video } = makeAttachment;
/**
 * Has to match the id of the chat that open adds.
 */
const EMPTY_CID = 'messaging:empty';

const button = (name: string | RegExp) => page.getByRole('button', { exact: true, name });
/**
 * Takes the first match, so a text that appears several times on the screen still passes; lacks,
 * in contrast, needs all of them gone.
 */
const shows = (text: string) => expect.element(page.getByText(text, { exact: true }).first()).toBeVisible();
const lacks = (text: string) => expect.element(page.getByText(text, { exact: true })).not.toBeInTheDocument();
/**
 * Reads the elements anew at each poll and gives their texts in document order, so a list can be
 * compared whole.
 */
const textsOf = (testId: RegExp) =>
  expect.poll(() =>
    page
      .getByTestId(testId)
      .elements()
      .map(({ textContent }) => textContent),
  );

/**
 * The chat is added before anything is opened, and also when another cid is asked for. The options
 * are spread last in draw, so a test can override the client too.
 */
async function open(cid = EMPTY_CID) {
  const chat = await connectClient();
  chat.service.addChat({ id: 'empty', name: 'Trip', with: ['ben', 'max'] });
  const channel = await chat.open(cid);
  const draw = (ui: ReactNode = <ChannelDetails />, options?: RenderOptions) =>
    render(<ChannelDetailsContextProvider channel={channel}>{ui}</ChannelDetailsContextProvider>, {
      client: chat.client,
      ...options,
    });
  return { ...chat, channel, draw };
}

describe('the screen', () => {
  test('a group shows five members, and all of them only while there are more', async () => {
    const { channel, draw } = await open(FAMILY_CID);
    draw();
    await shows('Group Info');
    await shows('6 members');
    await expect.element(button(/^You, Owner/)).toBeVisible();
    await shows('View all');
    // From six members to five, which is as many as the card shows, so there is nothing left to
    // view.
    await channel.removeMembers({ members: ['max'] });
    await shows('5 members');
    await lacks('View all');
  });

  test('a direct chat has no members card, and offers what concerns the other person', async () => {
    (await open(directCid('ben'))).draw();
    await shows('Contact Info');
    // Compares the whole list, so an extra action or a changed order fails as well.
    await textsOf(/^channel-details-action-[a-zA-Z]+$/).toEqual([
      'Mute Chat',
      'Mute User',
      'Block User',
      'Leave Chat',
      'Delete Chat',
    ]);
    await lacks('Edit');
    await lacks('2 members');
    await page.getByRole('switch', { name: 'Mute User' }).click();
    await expect.element(page.getByRole('heading', { name: 'Ben Berg, Muted' })).toBeVisible();
  });

  test('offers Edit and Add only to those who may, also when that changes', async () => {
    const { draw, service } = await open();
    draw();
    const buttons = ['Edit', 'Add'].map((name) => page.getByText(name, { exact: true }));
    for (const each of buttons) await expect.element(each).toBeVisible();
    // Replaces the user's capabilities while the screen is open; without the ones for editing and
    // adding, both buttons have to go without a new visit.
    service.updateChat(EMPTY_CID, { own_capabilities: ['send-message'] });
    for (const each of buttons) await expect.element(each).not.toBeInTheDocument();
    await shows('Group Info');
  });

  test('stays the kit’s own where an app gives nothing in its place', async () => {
    (await open()).draw(undefined, { components: { ChannelDetailsContent: null } });
    await shows('Group Info');
  });

  test('offers its own lists where an app takes its chooser away with null', async () => {
    (await open()).draw(<ChannelDetailsNavigationSection getNavigationItems={null} />);
    await shows('Files');
  });

  test('a switch flips at once, and goes back when the service refuses', async () => {
    const { draw, service } = await open();
    draw();
    // The held answer leaves time to see the switch already on. Without it, the refusal could turn
    // the switch back before the first check.
    const release = service.hold('updateMembership');
    service.fail('updateMembership');
    await page.getByRole('switch').click();
    await expect.element(page.getByRole('switch')).toBeChecked();
    release();
    await expect.element(page.getByRole('switch')).not.toBeChecked();
    await shows('Failed to update channel mute status');
  });

  test.each([2, 3])('a switch that is flipped %i times at once ends where it was put last', async (flips) => {
    const { channel, draw, service } = await open();
    draw();
    const release = service.hold('updateMembership');
    const control = page.getByRole('switch');
    for (let flip = 0; flip < flips; flip++) await control.click();
    // Starting from off, two flips end at off and three at on.
    const isOn = flips % 2 === 1;
    // Pairs what the channel's state says with what the switch shows, since the two differ while a
    // request is under way.
    const isMuted = () => [
      channel.state.getLatestValue().muteStatus?.muted,
      (control.element() as HTMLInputElement).checked,
    ];
    // With the answer held back, the channel is still unmuted, whereas the switch already stands
    // where the last flip put it.
    expect(isMuted()).toEqual([false, isOn]);
    release();
    await shows(isOn ? 'Channel muted' : 'Channel unmuted');
    expect(isMuted()).toEqual([isOn, isOn]);
  });

  test('leaving dismisses the screen only once it has worked', async () => {
    const { client, draw, service } = await open();
    const onChannelDismiss = vi.fn();
    draw(<ChannelDetailsActionsSection onChannelDismiss={onChannelDismiss} />);
    // The first press opens the confirmation, the second confirms it.
    const leave = () =>
      button('Leave Group')
        .click()
        .then(() => button('Leave').click());
    const mend = service.fail('removeMembers');
    await leave();
    // The notification tells that the failure has been dealt with; checking for a dismissal sooner
    // would prove nothing.
    await expect.poll(() => client.notifications.notifications).toHaveLength(1);
    expect(onChannelDismiss).not.toHaveBeenCalled();
    mend();
    await leave();
    await expect.poll(() => onChannelDismiss.mock.calls).toHaveLength(1);
  });

  test('closeModals closes the open list with its gallery, and the next opening searches anew', async () => {
    const { draw, service } = await open();
    service.say(EMPTY_CID, 'ben', { attachments: [image()] });
    // A placeholder until Screen has rendered and put the context's function in its place.
    let closeModals = () => {};
    function Screen() {
      ({ closeModals } = useChannelDetailsContext());
      return <ChannelDetails />;
    }
    draw(<Screen />);
    await button('Photos and videos').click();
    await button(/^Picture/).click();
    await expect.element(page.getByTestId('image-gallery')).toBeVisible();
    closeModals();
    // Counts the dialogs of the whole page, so neither the list nor the gallery above it may
    // remain.
    await expect.poll(() => page.getByRole('dialog').elements()).toEqual([]);
    await button('Photos and videos').click();
    // One search for each opening: a list that had merely been hidden would have left the count at
    // one.
    await expect.poll(() => service.callsOf('searchMessages')).toHaveLength(2);
  });
});

describe('in a screen that changes its chat', () => {
  // Draws a piece for the first chat and returns showNext, which swaps the channel under the same
  // provider without taking the screen down. Each chat holds a file titled with its own cid, so
  // the text on the screen tells whose content is shown.
  async function drawBoth(ui: ReactNode) {
    const { channel, client, draw, open: load, service } = await open();
    const other = await load(FAMILY_CID);
    for (const cid of [EMPTY_CID, FAMILY_CID])
      service.say(cid, 'ben', { attachments: [file({ title: cid })] });
    let show = () => {};
    function Screen() {
      const [shown, setShown] = useState(channel);
      // Reaches the component's state setter from outside; showNext looks the variable up when
      // called, so it gets this function and not the placeholder.
      show = () => setShown(other);
      return <ChannelDetailsContextProvider channel={shown}>{ui}</ChannelDetailsContextProvider>;
    }
    draw(<Screen />);
    return { client, service, showNext: () => show() };
  }

  test('an open form goes with the first, and does not change the next', async () => {
    const { showNext } = await drawBoth(<ChannelDetails />);
    await button('Edit').click();
    await page.getByLabelText('Channel name').fill('Sea');
    showNext();
    await expect.element(page.getByRole('heading', { name: 'Family' })).toBeVisible();
    await expect.element(button('Confirm edit channel')).not.toBeInTheDocument();
  });

  test('an answer for the first does not dismiss the next', async () => {
    const onChannelDismiss = vi.fn();
    const onSuccess = vi.fn();
    const actions = <ChannelDetailsActionsSection onChannelDismiss={onChannelDismiss} />;
    const { client, service, showNext } = await drawBoth(actions);
    const release = service.hold('removeMembers');
    await button('Leave Group').click();
    await button('Leave').click();
    showNext();
    // Stands in for the notifications from here on, so that its first call marks the moment the
    // held answer was handled, with the next chat already on the screen.
    vi.spyOn(client.notifications, 'add').mockImplementation(onSuccess);
    release();
    await expect.poll(() => onSuccess.mock.calls).toHaveLength(1);
    // Gives a late dismissal the chance to happen before its absence is checked.
    await painted();
    expect(onChannelDismiss).not.toHaveBeenCalled();
  });

  test('a list shows what the next one holds', async () => {
    const { showNext } = await drawBoth(<FileAttachmentList />);
    await shows(EMPTY_CID);
    showNext();
    await shows(FAMILY_CID);
    await lacks(EMPTY_CID);
  });
});

describe('editing', () => {
  // Opens the picture menu, presses one row and waits until the menu is gone, so that the next
  // press does not land on it.
  async function choose(row: string) {
    await button('Upload a picture').click();
    await button(row).click();
    await lacks('Edit Group Picture');
  }

  test('a part that fails keeps the form open, and the next confirm sends both again', async () => {
    const { channel, draw, service } = await open();
    givePhone({ pickImage: async () => ({ assets: [makePickedFile()], cancelled: false }) });
    // The first upload fails and later ones work, so the same form can be confirmed twice with
    // different results.
    const upload = vi
      .fn()
      .mockRejectedValueOnce(new Error('No room'))
      .mockResolvedValue({ file: 'https://a.example/p' });
    const onClose = vi.fn();
    draw(<ChannelEditDetailsForm doFileUploadRequest={upload} onClose={onClose} />);
    // Nothing has been edited yet, so there is nothing to confirm.
    await expect.element(button('Confirm edit channel')).toBeDisabled();
    await page.getByLabelText('Channel name').fill('Sea');
    await choose('Choose Image');
    await button('Confirm edit channel').click();
    // The name arrives although the picture failed: the parts are saved separately, and one
    // failure does not undo the other.
    await expect.poll(() => channel.data?.name).toBe('Sea');
    await expect.element(button('Confirm edit channel')).toBeEnabled();
    expect(onClose).not.toHaveBeenCalled();
    await button('Confirm edit channel').click();
    await expect.poll(() => onClose.mock.calls).toHaveLength(1);
    // Each call is reduced to its name, or to its image where it has no name. The first confirm
    // sent the name alone, as the upload had failed; the second sent the name again and then the
    // picture.
    expect(service.callsOf('updateChannel').map(({ image, name }) => name ?? image)).toEqual([
      'Sea',
      'Sea',
      'https://a.example/p',
    ]);
  });

  test('a video is no picture, and resetting what was never there is no edit', async () => {
    const { draw } = await open();
    const pickImage = vi.fn(async () => ({
      assets: [makePickedFile({ type: 'video/mp4' })],
      cancelled: false as const,
    }));
    givePhone({ pickImage, takePhoto: async () => ({ ...makePickedFile(), cancelled: false }) });
    draw(<ChannelEditDetailsForm onClose={() => {}} />);
    await choose('Choose Image');
    // Waits until the phone has answered with the video; otherwise the missing reset row could
    // just mean that the answer was still to come.
    await expect.poll(() => pickImage.mock.settledResults).toHaveLength(1);
    await button('Upload a picture').click();
    await shows('Take Photo');
    await lacks('Reset Picture');
    await button('Take Photo').click();
    await expect.element(button('Confirm edit channel')).toBeEnabled();
    // Taking the new photo away again leads back to the start, a channel without a picture, so the
    // form counts as unedited.
    await choose('Reset Picture');
    await expect.element(button('Confirm edit channel')).toBeDisabled();
  });

  test.each([
    ['Take Photo', 'Allow camera access in device settings'],
    ['Choose Image', 'Allow access to your Gallery'],
  ])('"%s" explains a permission that was refused for good', async (way, advice) => {
    const { draw } = await open();
    // The phone's answer when it will not ask the user again: cancelled, with a hint to go to the
    // settings.
    const refuse = async () => ({ askToOpenSettings: true, cancelled: true }) as const;
    givePhone({ pickImage: refuse, takePhoto: refuse });
    draw(<ChannelEditDetailsForm onClose={() => {}} />);
    await choose(way);
    await shows(advice);
    await button('OK').click();
  });
});

describe('members', () => {
  test('people are added in the order of picking, and a failure keeps the choice', async () => {
    const { draw, service } = await open();
    draw(<ChannelAddMembersButton />);
    await button('Add people').click();
    await expect.element(page.getByLabelText('Ben Berg is already a member')).toBeVisible();
    await expect.element(button('Confirm add members')).toBeDisabled();
    // The last two presses drop the first person and pick them again, which moves them behind the
    // second. The request below therefore lists the second person first.
    for (const name of ['Grandma Rose', 'Grandpa Otto', 'Grandma Rose', 'Grandma Rose'])
      await button(`Select ${name}`).click();
    // The failed request leaves the form open with its choice, so the confirm after mend needs no
    // new picking.
    const mend = service.fail('addMembers');
    await button('Confirm add members').click();
    await shows('Failed to add members');
    mend();
    await button('Confirm add members').click();
    await lacks('Add Members');
    // Looks at the last call, because the failed attempt may have been recorded too.
    expect(service.callsOf('addMembers').at(-1)?.user_ids).toEqual(['otto', 'rose']);
  });

  test('a submit that ends after its form was closed leaves the next form open', async () => {
    const { client, draw, service } = await open();
    draw(<ChannelAddMembersButton />);
    await button('Add people').click();
    await button('Select Grandma Rose').click();
    // Keeps the first submit under way while its form is closed and a second one is opened and
    // filled.
    const release = service.hold('addMembers');
    await button('Confirm add members').click();
    await button('Close').click();
    await lacks('Add Members');
    await button('Add people').click();
    await button('Select Grandpa Otto').click();
    const notify = vi.spyOn(client.notifications, 'add');
    release();
    // Exactly one notification, from the first submit; it also marks the point at which its answer
    // has been handled.
    await expect.poll(() => notify.mock.calls).toMatchObject([[{ message: '1 member added' }]]);
    await expect.element(page.getByLabelText('Grandma Rose is already a member')).toBeVisible();
    // A form that had begun to close would still be visible, but would slide away under this press.
    await painted();
    await page.getByRole('dialog').getByRole('button', { name: 'Confirm add members' }).click();
    // The second form sends its own choice alone, without the person left over from the first.
    await expect
      .poll(() => service.callsOf('addMembers').map(({ user_ids }) => user_ids))
      .toEqual([['rose'], ['otto']]);
  });

  test('the list follows who comes and goes, and is searched', async () => {
    const { channel, draw } = await open();
    // As from a wrapper with optional inputs of its own.
    const list = { ListEmptyComponent: undefined, renderItem: undefined };
    // The keys are present with the value undefined. Spread over the list's own props they would
    // wipe out its row renderer and its search handler, so the rest of this test depends on them
    // being passed over.
    draw(<ChannelMemberList additionalFlatListProps={list} searchInputProps={{ onChangeText: undefined }} />);
    await button(/^Max/).click();
    await button('Remove User').click();
    await button('Remove').click();
    await lacks('Max');
    await channel.addMembers({ members: ['zoe'] });
    // Capitals and a plain E still have to find the name with its diaeresis.
    await page.getByLabelText('Search members').fill('ZOE');
    await lacks('Ben Berg');
    await shows("Zoë O'Neill-Berg");
    // The person found leaves while the search is still on, so the result has to empty without a
    // new query.
    await channel.removeMembers({ members: ['zoe'] });
    await shows('No members found');
  });

  test('a row names the roles in their order', async () => {
    const { draw } = await open();
    // The member passed in carries the admin and moderator roles; Owner has to come from the
    // channel. The label lists the roles from highest to lowest, whatever order they were found
    // in.
    draw(
      <ChannelMemberItem
        member={{ channel_role: 'channel_moderator', user: { id: 'anna', role: 'admin' } }}
      />,
    );
    await expect.element(page.getByLabelText('You, Owner, Admin, Moderator, Offline')).toBeVisible();
  });
});

describe('the lists', () => {
  test('files share a section only with their neighbours of the same day', () => {
    // Makes a message with these attachments, sent the given number of days ago.
    const on = (days: number, ...attachments: ReturnType<typeof file>[]) =>
      makeMessage({ attachments, created_at: minutesAgo(days * 24 * 60) });
    const messages = [
      on(5, file(), file()),
      on(7, image(), link({ type: 'file' })),
      on(5, file({ type: 'audio' })),
      on(9, file()),
      on(5, file()),
    ];
    const { result } = renderHook(() => useFileAttachmentListSections(messages));
    // The message of day 7 holds a picture and a link, neither of which is listed as a file, so it
    // does not part its neighbours: two files and one audio file of day 5 make 3. Day 9 makes 1.
    // The last file is of day 5 again but no longer adjacent, so it starts a section of its own.
    expect(result.current.map(({ data }) => data.length)).toEqual([3, 1, 1]);
  });

  test("files of today are yesterday's when the app comes to the front on the next day", async () => {
    const messages = [makeMessage({ attachments: [file()], created_at: nowNs() })];
    const { result } = renderHook(() => useFileAttachmentListSections(messages));
    expect(result.current[0]?.title).toBe('Today');

    const tomorrow = new Date();
    tomorrow.setDate(tomorrow.getDate() + 1);
    // With no fake timers switched on, this changes the date alone, so the poll below can still
    // wait in real time.
    vi.setSystemTime(tomorrow);
    onTestFinished(() => void vi.useRealTimers());
    // The new date by itself redraws nothing; this event is what the browser sends when a page
    // comes to the front.
    document.dispatchEvent(new Event('visibilitychange'));
    await expect.poll(() => result.current[0]?.title).toBe('Yesterday');
  });

  test('a file or a video opens only from the web', async () => {
    const { draw, service } = await open();
    const openURL = vi.spyOn(Linking, 'openURL').mockResolvedValue(true);
    onTestFinished(() => openURL.mockRestore());
    // Without a video player a video is opened through its address, like a file, so both lists can
    // be checked by the same spy.
    givePhone({ Video: null });
    for (const asset_url of ['tel:0900', 'https://a.example/f'])
      service.say(EMPTY_CID, 'ben', { attachments: [file({ asset_url }), video({ asset_url })] });
    draw(
      <>
        <FileAttachmentList />
        <MediaList />
      </>,
    );
    for (const rows of [button(/Train tickets/), button(/^Video.*Ben Berg.*0:42/)])
      for (const at of [1, 0]) await rows.nth(at).click();
    expect(openURL.mock.calls).toEqual([['https://a.example/f'], ['https://a.example/f']]);
  });

  test.each([
    ['Failed to load files', FileAttachmentList],
    ['Failed to load media', MediaList],
  ])('"%s" takes the place of the skeleton when the first page fails', async (text, List) => {
    const { draw, service } = await open();
    // Held and failing at once: the skeleton can be seen while the answer is out, and the failure
    // comes with the release.
    const release = service.hold('searchMessages');
    service.fail('searchMessages');
    draw(<List />);
    await textsOf(/loading-skeleton$/).toHaveLength(1);
    release();
    // The pattern matches skeletons and the empty list alike, so a single text proves that the
    // skeleton has gone and the message has come.
    await textsOf(/loading-skeleton$|^empty-list$/).toEqual([text]);
  });

  test('the end of a list loads the next page; a failure is told and not tried in a loop', async () => {
    const { draw, service } = await open();
    // Numbered from the oldest, so Pin 29 heads the list and Pin 0 comes on a later page.
    for (let at = 0; at < 30; at++) service.say(EMPTY_CID, 'ben', { pinned_at: 1, text: `Pin ${at}` });
    // From the first answer on: a list that is not laid out yet may take itself to be at its end.
    let mend = () => {};
    // Bound before the spy takes its place, or the replacement would end up calling itself.
    const request = service.request.bind(service);
    vi.spyOn(service, 'request').mockImplementation(async (name, body) => {
      const answer = await request(name, body);
      // Arms the failure once, as soon as the first page has been answered, so every later search
      // fails until mend is called.
      if (name === 'searchMessages' && service.callsOf(name).length === 1) mend = service.fail(name);
      return answer;
    });
    draw(<PinnedMessageList additionalFlatListProps={{ initialNumToRender: 30 }} />);
    await shows('Pin 29');
    // Never quite still, like a finger: the toolkit's list looks for its end only when it moves.
    const scrollUntil = (text: string, swing: number) => {
      // Even turns go to the very end of the list and odd ones go back by swing. With 1 the list
      // stays at its end; with 9999 it jumps to the top, as the browser does not scroll below
      // zero, and then returns.
      let turn = 0;
      const look = () => {
        const list = page.getByTestId('pinned-message-list').element();
        list.scrollTop = list.scrollHeight - list.clientHeight - (turn++ % 2) * swing;
        return page.getByText(text, { exact: true }).elements();
      };
      return expect.poll(look, { interval: 300 }).not.toHaveLength(0);
    };
    await scrollUntil('Failed to load pinned messages', 1);
    // The first page and one failed try for the second. Moving about at the end must not have sent
    // any more.
    expect(service.callsOf('searchMessages')).toHaveLength(2);
    mend();
    // Leaving the end and coming back to it is what brings the next try, which now succeeds.
    await scrollUntil('Pin 0', 9999);
  });

  test('a query that finds nothing keeps the search box, and the last pin takes it along', async () => {
    const { draw, service } = await open();
    const { id } = service.say(EMPTY_CID, 'ben', { pinned_at: 1, text: 'The key' });
    draw(<PinnedMessageList />);
    await userEvent.fill(page.getByLabelText('Search pinned messages'), 'door');
    await shows('No pinned messages');
    await button('Clear search').click();
    await shows('The key');
    // No pin is left and no search is on, so the hint on how to pin takes the place of the list,
    // and the search box goes too.
    service.delete(id);
    await shows('Long-press a message to pin it to the chat');
    await expect.element(page.getByLabelText('Search pinned messages')).not.toBeInTheDocument();
  });
});
