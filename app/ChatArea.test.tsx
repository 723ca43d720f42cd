import { page, userEvent } from 'vitest/browser';
import { connectClient, render } from '../chat/testing';
import type { DravelChat } from '../clients/chat';
import { ME, picture } from '../clients/chat/testing';
import { ChatArea } from './ChatArea';
import { saved } from './circle/circle';
import { takePress } from './push/pressedChat';
import { useScreen } from './session/useScreen';
import { button } from './testing/browser';

const me = { id: ME.id, name: 'Anna', status: 'member', admin: false };
const nothing = () => {};
const NONE_HIDDEN = new Set<string>();

function Area({ client }: { client: DravelChat }) {
  return (
    <ChatArea
      {...useScreen(client)}
      me={me}
      client={client}
      hiddenIds={NONE_HIDDEN}
      waitingCount={0}
      connectionNote=""
      onNotePress={nothing}
      onListed={nothing}
      onSignOut={nothing}
    />
  );
}

test('whoever comes back from a chat’s info page reads and types on where they were', async () => {
  const { client, service } = await connectClient();
  const cid = service.addChat({ with: ['ben', 'rose'], name: 'Picnic' });
  for (let count = 1; count <= 60; count++) service.say(cid, 'ben', `Message ${count}`);
  service.read(cid, ME.id);
  render(<Area client={client} />);
  await page.getByText('Picnic', { exact: true }).click();

  const list = page.getByTestId('message-flat-list');
  await expect.element(page.getByText('Message 60')).toBeVisible();
  list.element().scrollBy({ top: -900 });
  const topOf = (text: string) => page.getByText(text, { exact: true }).element().getBoundingClientRect().top;
  await expect.element(page.getByText('Message 40')).toBeVisible();
  const top = topOf('Message 40');

  await button('Picnic. Details').click();
  await expect.element(page.getByText('In this group')).toBeVisible();
  expect(button('Voice call').query()).toBeNull();
  service.say(cid, 'ben', 'Are you there?');
  await button('Back').click();
  await expect.element(button('Voice call')).toBeVisible();
  expect(topOf('Message 40')).toBe(top);
  await userEvent.keyboard('Yes');
  await expect.element(page.getByTestId('auto-complete-text-input')).toHaveValue('Yes');
  expect(client.channel('messaging', cid.split(':')[1]!).countUnread()).toBe(1);
});

test.each(['Lake', 'Picnic'])(
  'from under a picture of Picnic, a pressed notification leads to %s',
  async (pressed) => {
    const { client, service } = await connectClient();
    const picnic = service.addChat({ with: ['ben', 'rose'], name: 'Picnic' });
    const lake = service.addChat({ with: ['ben', 'max'], name: 'Lake' });
    service.say(picnic, 'ben', { attachments: [{ type: 'image', image_url: picture() }] });
    render(<Area client={client} />);
    await page.getByText('Picnic', { exact: true }).click();
    await page.getByRole('button', { name: 'Picture' }).click();
    await expect.element(page.getByTestId('image-gallery')).toBeVisible();

    vi.spyOn(saved, 'me').mockResolvedValue(me);
    await takePress(pressed === 'Picnic' ? picnic : lake);
    await expect.element(page.getByTestId('image-gallery')).not.toBeInTheDocument();
    await expect.element(button(`${pressed}. Details`)).toBeVisible();
  },
);
