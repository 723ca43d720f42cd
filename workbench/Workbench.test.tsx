/*
 * Opens the index and each page in two looks, in a real browser, and fails if anything is logged
 * as an error. A last test checks that a page may wait for its chat. Each test connects a fake
 * chat of its own and disconnects it at the end.
 */
import { Text } from 'react-native';
import { page } from 'vitest/browser';
import { FAMILY_CID } from '../clients/chat/testing';
import { mount } from '../testing/mount';
import { connectFakeChat, useFakeChannel } from './fakeChat';
import { loadPage, pageNames } from './pageFiles';
import { readSettings } from './settings';
import { pretendSystem } from './system';
import { Workbench } from './Workbench';

/**
 * Between them the two looks cover both schemes, both directions and the kit's colours. The first
 * names only its scheme and so also checks the default direction.
 */
const LOOKS = [
  { search: 'scheme=light', ground: 'rgb(255, 255, 255)', direction: 'ltr' },
  { search: 'scheme=dark&direction=rtl&colors=kit', ground: 'rgb(0, 0, 0)', direction: 'rtl' },
];

describe.each(LOOKS)('with $search', ({ direction, ground, search }) => {
  test.for(['the index', ...pageNames])('%s opens without an error', async (name, { onTestFinished }) => {
    // Set up before the page is loaded, so that errors from loading and from the first render
    // count as well.
    const errors = vi.spyOn(console, 'error');
    const settings = { ...readSettings(search), page: name };
    const Page = await loadPage(name);
    const chat = await connectFakeChat();
    onTestFinished(() => chat.client.disconnectUser());
    // Pretends at once; what the call returns is kept to run when the test ends.
    onTestFinished(pretendSystem(settings));

    mount(<Workbench chat={chat} Page={Page} settings={settings} />);

    await expect.element(page.getByTestId('workbench')).toHaveStyle({ backgroundColor: ground, direction });
    // Gives the page one more frame, in which late errors can still be logged, before the list is
    // checked.
    await new Promise(requestAnimationFrame);
    // `the index` is no page's name, so `loadPage` must give undefined for it and a component for
    // all others.
    expect(Page !== undefined).toBe(pageNames.includes(name));
    expect(errors.mock.calls).toEqual([]);
  });
});

/**
 * Suspends until the family's chat is loaded, so its text can appear only if the workbench waits
 * for it.
 */
const ChannelPage = () => <Text>{useFakeChannel().cid}</Text>;

test('a page that needs a chat shows once the chat is loaded', async ({ onTestFinished }) => {
  const chat = await connectFakeChat();
  onTestFinished(() => chat.client.disconnectUser());
  mount(<Workbench chat={chat} Page={ChannelPage} settings={readSettings('')} />);
  await expect.element(page.getByText(FAMILY_CID)).toBeVisible();
});
