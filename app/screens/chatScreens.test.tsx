import { type Locator, page, userEvent } from 'vitest/browser';
import { connectClient, render } from '../../chat/testing';
import { RequestError } from '../../clients/chat';
import { directCid, FAMILY_CID, ME } from '../../clients/chat/testing';
import { pickers } from '../../platform';
import { HiddenProvider } from '../hiddenMessages';
import { alertButton, button } from '../testing/browser';
import { ANN } from '../testing/records';
import { ChatInfo } from './ChatInfo';
import { ChatScreen } from './chat/ChatScreen';
import { NewChat } from './NewChat';
import { Settings } from './Settings';

const me = { id: ME.id, name: 'Anna', status: 'member', admin: false };
const nothing = () => {};

async function tickTwo() {
  await page.getByRole('checkbox', { name: 'Ben' }).click();
  await page.getByRole('checkbox', { name: 'Rose' }).click();
}

test('a group needs a name, and a failed try keeps ticks and name', async () => {
  const { client, service } = await connectClient();
  const open = vi.fn();
  render(<NewChat client={client} me={me} onBack={nothing} open={open} />, { client });
  await tickTwo();
  await page.getByLabelText('Group name').fill('   ');
  await expect.element(button('Make group')).toBeDisabled();

  await page.getByLabelText('Group name').fill(' Picnic ');
  const mend = service.fail('watchChannel', new Error('Try again later.'));
  await button('Make group').click();
  await expect.element(page.getByText('Try again later.')).toBeVisible();
  expect(open).not.toHaveBeenCalled();

  mend();
  await button('Make group').click();
  await expect.poll(() => open).toHaveBeenCalledOnce();
  expect(service.callsOf('watchChannel')).toContainEqual(
    expect.objectContaining({
      id: expect.stringMatching(/^g[0-9a-z]{14}$/),
      name: 'Picnic',
      member_ids: [ME.id, 'ben', 'rose'],
    }),
  );
});

test('a second try asks for the same group, since only the answer to the first may have been lost', async () => {
  const { client, service } = await connectClient();
  render(<NewChat client={client} me={me} onBack={nothing} open={nothing} />, { client });
  service.fail('watchChannel');
  await tickTwo();
  await page.getByLabelText('Group name').fill('Picnic');
  await button('Make group').click();
  await button('Make group').click();
  await page.getByRole('checkbox', { name: 'Otto' }).click();
  await button('Make group').click();

  await expect.poll(() => service.callsOf('watchChannel')).toHaveLength(3);
  const [first, again, withOtto] = service.callsOf('watchChannel');
  expect(again).toEqual(first);
  expect(withOtto).not.toHaveProperty('id', (first as { id: string }).id);
});

test('a long name leaves room for the rest of its row', async () => {
  const { client, service, open } = await connectClient();
  const name = 'W'.repeat(40);
  service.setUser({ id: 'max', name });
  const channel = await open(service.addChat({ with: ['ben', 'rose'], name: 'Picnic' }));
  render(
    <>
      <NewChat client={client} me={me} onBack={nothing} open={nothing} />
      <ChatInfo channel={channel} client={client} me={me} onBack={nothing} onLeft={nothing} />
    </>,
    { client },
  );
  await expect.poll(() => page.getByText(name).elements()).toHaveLength(2);
  for (const text of page.getByText(name).elements()) {
    expect(text.nextElementSibling?.getBoundingClientRect().right).toBeLessThan(window.innerWidth);
  }
});

test('a block that ends late leaves the member on the screen they went to meanwhile', async () => {
  const { client, service, open } = await connectClient();
  const onLeft = vi.fn();
  const blockUser = vi.spyOn(client, 'blockUser');
  const view = render(
    <ChatInfo
      channel={await open(directCid('ben'))}
      client={client}
      me={me}
      onBack={nothing}
      onLeft={onLeft}
    />,
    { client },
  );
  const release = service.hold('setBlocked');
  await button('Block').click();
  await alertButton('Block').click();
  view.rerender(null);
  release();
  await blockUser.mock.results[0]?.value;
  expect(blockUser).toHaveResolved();
  expect(onLeft).not.toHaveBeenCalled();
});

test.each([
  { cid: directCid('ben'), operation: 'setBlocked', press: 'Block', answer: 'Block' },
  { cid: FAMILY_CID, operation: 'removeMembers', press: 'Leave group', answer: 'Leave' },
] as const)('a failed "$press" says why and stays on the page', async ({ cid, operation, press, answer }) => {
  const { client, service, open } = await connectClient();
  const onLeft = vi.fn();
  render(<ChatInfo channel={await open(cid)} client={client} me={me} onBack={nothing} onLeft={onLeft} />, {
    client,
  });
  service.fail(operation, new Error('Try again later.'));
  await button(press).click();
  await alertButton(answer).click();
  await expect.element(page.getByText('Try again later.')).toBeVisible();
  expect(onLeft).not.toHaveBeenCalled();
});

test('the chat leaves out hidden messages, and the actions that the app never offers', async () => {
  const { client, service, open } = await connectClient();
  const cid = service.addChat({ with: ['max'] });
  const gone = service.say(cid, 'max', 'Long gone');
  service.say(cid, 'max', 'Still here');
  render(
    <HiddenProvider value={new Set([gone.id])}>
      <ChatScreen me={ANN} channel={await open(cid)} onBack={nothing} onInfo={nothing} />
    </HiddenProvider>,
    { client },
  );
  await page.getByText('Still here').click({ button: 'right' });
  await expect.element(page.getByText('Block User')).toBeVisible();
  expect(page.getByText(/Long gone|Thread|Pin|Mute|Flag|Ban/).elements()).toEqual([]);
  await userEvent.keyboard('{Escape}');
});

test("the composer leaves the phone's bottom inset to the app's frame, and the sheet over the frame keeps it", async () => {
  const { client, open } = await connectClient();
  const chat = <ChatScreen me={ANN} channel={await open()} onBack={nothing} onInfo={nothing} />;
  render(chat, { client, insets: { top: 24, right: 0, bottom: 48, left: 0 } });
  const bottomOf = (part: Locator) => part.element().getBoundingClientRect().bottom;
  const plus = button('Add a photo, video or file');
  await plus.click();
  await expect.element(button('File')).toBeVisible();
  expect(window.innerHeight - bottomOf(button('File'))).toBeGreaterThan(48);
  expect(bottomOf(page.getByTestId('chat-screen')) - bottomOf(plus)).toBeLessThan(48);
});

test('a direct chat that the other person has left still calls them', async () => {
  const { client, open, service } = await connectClient();
  const cid = directCid('ben');
  const members = service.chat(cid).channel.members.filter(({ user_id }) => user_id !== 'ben');
  service.updateChat(cid, { departed_id: 'ben', members });
  const getOrCreate = vi.fn();
  const video = { call: () => ({ getOrCreate }), state: { calls: [] } } as never;
  render(<ChatScreen me={me} video={video} channel={await open(cid)} onBack={nothing} onInfo={nothing} />, {
    client,
  });
  await button('Voice call').click();
  expect(getOrCreate.mock.lastCall?.[0].data.members).toEqual([{ user_id: me.id }, { user_id: 'ben' }]);
});

test('in a chat with somebody who is removed while it is open, the place of the text box says why', async () => {
  const { client, open, service } = await connectClient();
  const cid = directCid('ben');
  const channel = await open(cid);
  const { unmount } = render(<ChatScreen me={me} channel={channel} onBack={nothing} onInfo={nothing} />, {
    client,
  });
  await page.getByRole('textbox').fill('Are you');
  service.removeUser('ben');
  await expect.element(page.getByText('Ben Berg is no longer in Vinto.')).toBeVisible();
  expect(page.getByRole('textbox').query()).toBeNull();

  unmount();
  render(<ChatInfo channel={channel} client={client} me={me} onBack={nothing} onLeft={nothing} />, {
    client,
  });
  await expect.element(page.getByText('No longer in Vinto')).toBeVisible();
  expect(button('Block').query()).toBeNull();
});

test("a group's page lists those of its members who are still in Vinto", async () => {
  const { client, open, service } = await connectClient();
  const cid = service.addChat({ with: ['ben', 'rose', 'max'], name: 'Picnic' });
  service.removeUser('rose');
  render(<ChatInfo channel={await open(cid)} client={client} me={me} onBack={nothing} onLeft={nothing} />, {
    client,
  });
  const rows = page.getByRole('list', { name: 'In this group' }).getByRole('listitem');
  await expect.poll(() => rows.elements().map((row) => row.textContent)).toEqual(['You', 'Ben Berg', 'Max']);
});

test("a group's page follows its name, but for what is being typed", async () => {
  const { client, open, service } = await connectClient();
  const cid = service.addChat({ with: ['ben'], name: 'Picnic' });
  const channel = await open(cid);
  render(<ChatInfo channel={channel} client={client} me={me} onBack={nothing} onLeft={nothing} />, {
    client,
  });
  const name = page.getByLabelText('Group name');
  service.updateChat(cid, { name: 'Lake day' });
  await expect.element(name).toHaveValue('Lake day');

  await name.fill('Beach day ');
  service.updateChat(cid, { name: 'Forest day' });
  await expect.poll(() => channel.data?.name).toBe('Forest day');
  await button('Save name').click();
  await expect.element(name).toHaveValue('Beach day');
  service.updateChat(cid, { name: 'Home' });
  await expect.element(name).toHaveValue('Home');
});

test('whoever has a message refused reads why', async () => {
  const { client, open, service } = await connectClient();
  service.fail('sendMessage', new RequestError('You cannot send messages to this person.', 403));
  render(<ChatScreen me={ANN} channel={await open()} onBack={nothing} onInfo={nothing} />, { client });
  await page.getByRole('textbox').fill('Hello');
  await button('Send').click();
  await expect.element(page.getByText('You cannot send messages to this person.')).toBeVisible();
});

test('back closes the attach sheet from its first moment', async () => {
  const { client, open } = await connectClient();
  render(<ChatScreen me={ANN} channel={await open()} onBack={nothing} onInfo={nothing} />, { client });
  await button('Add a photo, video or file').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('File')).not.toBeInTheDocument();
});

test('the space bar ticks a person', async () => {
  const { client } = await connectClient();
  render(<NewChat client={client} me={me} onBack={nothing} open={nothing} />, { client });
  const ben = page.getByRole('checkbox', { name: 'Ben' });
  await ben.click();
  await userEvent.keyboard(' ');
  await expect.element(ben).not.toBeChecked();
  await userEvent.keyboard(' ');
  await expect.element(ben).toBeChecked();
});

test('people who could not be loaded are not said to be nobody, and come with the connection', async () => {
  const { client, service } = await connectClient();
  service.cut();
  render(<NewChat client={client} me={me} onBack={nothing} open={nothing} />, { client });
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(page.getByText('No one else is in Vinto yet.').query()).toBeNull();

  service.restore();
  await expect.element(page.getByRole('checkbox', { name: 'Rose' })).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('whoever is removed from Vinto while they are ticked is no longer chosen', async () => {
  const { client, service } = await connectClient();
  render(<NewChat client={client} me={me} onBack={nothing} open={nothing} />, { client });
  await tickTwo();
  service.cut();
  service.removeUser('ben');
  service.restore();
  await expect.element(page.getByRole('checkbox', { name: 'Ben' })).not.toBeInTheDocument();

  await button('Start chat').click();
  await expect
    .poll(() => service.callsOf('watchChannel'))
    .toContainEqual(expect.objectContaining({ member_ids: [ME.id, 'rose'] }));
});

test('the settings name whoever is blocked while they are open, and unblock them', async () => {
  const { client } = await connectClient();
  render(<Settings client={client} me={me} onBack={nothing} onSignOut={nothing} />, { client });
  await expect.element(page.getByText('Nobody.')).toBeVisible();
  await client.blockUser('ben');
  await expect.element(page.getByRole('listitem')).toHaveTextContent('Ben');
  await button('Unblock').click();
  await expect.element(page.getByText('Nobody.')).toBeVisible();
});

test('the settings tell of a failed unblock and of a failed photo, and keep what they showed', async () => {
  const { client, service } = await connectClient();
  await client.blockUser('ben');
  render(<Settings client={client} me={me} onBack={nothing} onSignOut={nothing} />, { client });
  service.fail('setBlocked', new Error('Try again later.'));
  await button('Unblock').click();
  await expect.element(page.getByText('Try again later.')).toBeVisible();
  await expect.element(page.getByRole('listitem')).toHaveTextContent('Ben');

  const photo = await new OffscreenCanvas(8, 8).getContext('2d')?.canvas.convertToBlob();
  vi.spyOn(pickers, 'portrait').mockResolvedValueOnce([{ uri: URL.createObjectURL(photo as Blob) }]);
  service.fail('upload', new Error('The photo did not arrive.'));
  await button('Change photo').click();
  await expect.element(page.getByText('The photo did not arrive.')).toBeVisible();
  await expect.element(button('Change photo')).toBeEnabled();
});

test('whoever could be added stands there at once when the page is opened again', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open(service.addChat({ with: ['ben'], name: 'Picnic' }));
  const info = <ChatInfo channel={channel} client={client} me={me} onBack={nothing} onLeft={nothing} />;
  const { rerender } = render(info, { client });
  const someone = page.getByRole('list', { name: 'Add someone' });
  await expect.element(someone).toBeVisible();
  rerender(null);
  onTestFinished(service.hold('queryUsers'));
  rerender(info);
  expect(someone.query()).not.toBeNull();
});

test('no key finds the buttons of a chat that another page covers', async () => {
  const { client, open } = await connectClient();
  const channel = await open();
  const draw = (isCovered: boolean) => (
    <ChatScreen me={ANN} channel={channel} isCovered={isCovered} onBack={nothing} onInfo={nothing} />
  );
  const { rerender } = render(draw(false), { client });
  const record = button('Record a voice message');
  await expect.element(record).toBeVisible();
  const element = record.element() as HTMLElement;
  rerender(draw(true));
  element.focus();
  expect(document.activeElement).not.toBe(element);
});
