import { page } from 'vitest/browser';
import { connectClient, render } from '../../chat/testing';
import { directCid, FAMILY_CID, ME } from '../../clients/chat/testing';
import { HiddenProvider } from '../hiddenMessages';
import { ChatInfo } from './ChatInfo';
import { ChatScreen } from './chat/ChatScreen';
import { NewChat } from './NewChat';

const me = { id: ME.id, name: 'Anna', status: 'member', admin: false };
const button = (name: string) => page.getByRole('button', { name, exact: true });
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
  await page.getByRole('alertdialog').getByRole('button', { name: answer }).click();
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
      <ChatScreen channel={await open(cid)} onBack={nothing} onInfo={nothing} />
    </HiddenProvider>,
    { client },
  );
  await page.getByText('Still here').click({ button: 'right' });
  await expect.element(page.getByText('Block User')).toBeVisible();
  expect(page.getByText(/Long gone|Thread|Pin|Mute|Flag|Ban/).elements()).toEqual([]);
});
