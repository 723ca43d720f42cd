/*
 * Draws channel avatars in a browser against a fake chat client and checks the picture, the
 * presence dot, the group and the spoken label. A test connects, opens a channel, renders it, then
 * changes users or messages through the fake service. Those changes arrive as events, so the
 * checks poll or wait for an element. The last test reads a channel value through the event hook
 * without drawing an avatar.
 */
import { onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { connectFakeClient, directCid, people, picture } from '../../../clients/chat/testing';
import { createDrawCounter, render, renderHook } from '../../testing';
import { useSyncClientEventsToChannel } from '../channel-state/useSyncClientEvents';
import { ChannelAvatar } from './ChannelAvatar';

const dot = page.getByTestId('online-indicator');

async function connect() {
  const setup = await connectFakeClient();
  // Registered with the running test, so the client disconnects even when a later check fails.
  onTestFinished(() => setup.client.disconnectUser());
  return setup;
}

test('a direct chat shows the other member and whether they are online, until it has a picture', async () => {
  const { client, open, service } = await connect();
  const channel = await open(directCid('ben'));
  const { host, rerender } = render(<ChannelAvatar channel={channel} />, { client });
  // A function, so that each use starts a new poll and reads the image that is there at that
  // moment.
  const shownPicture = () => expect.poll(() => host.querySelector('img')?.src);
  await shownPicture().toBe(people.ben.image);
  await expect.element(dot).toBeInTheDocument();

  service.setUser({ id: 'ben', online: false });
  await expect.element(dot).not.toBeInTheDocument();

  await channel.updatePartial({ set: { image: picture(9) } });
  await shownPicture().toBe(picture(9));
  // A preview without a `previewUri` ignores the channel's picture, which brings back Ben's face.
  rerender(<ChannelAvatar channel={channel} isPreview />);
  await shownPicture().toBe(people.ben.image);
});

test('a group shows its first members and the rest as a count, under one label', async () => {
  const { client, open } = await connect();
  render(<ChannelAvatar channel={await open()} />, { client });
  // Of six people two are drawn as faces, which leaves four for the count.
  await expect.element(page.getByText('+4')).toBeVisible();
  await expect.element(page.getByLabelText('Family, 6 people')).toBeInTheDocument();
  expect(dot.query()).toBeNull();
});

test("whoever was removed has no place in a group's picture", async () => {
  const { client, open, service } = await connect();
  render(<ChannelAvatar channel={await open(service.addChat({ with: ['ben', 'max', 'rose'] }))} />, {
    client,
  });
  const faces = page.getByTestId('user-avatar');
  // The three invited people and the current user make four, which still fit without a count.
  await expect.poll(() => faces.elements()).toHaveLength(4);
  service.removeUser('max');
  await expect.poll(() => faces.elements()).toHaveLength(3);
});

// Without a name the two-member chat counts as direct and keeps Ben's face. A name makes it a
// group, which leaves out deactivated users, so no picture is left to draw.
test.each([
  [{ with: ['ben'] }, true],
  [{ name: 'Chess', with: ['ben'] }, false],
])('the chat %j shows the face of Ben, who was removed: %s', async (chat, isShown) => {
  const { client, open, service } = await connect();
  const channel = await open(service.addChat(chat));
  service.removeUser('ben');
  // Waits until the removal is in the channel's state, so that the first drawing already sees it
  // and the picture can be checked without polling.
  await expect.poll(() => channel.state.members.ben?.user?.deactivated_at).toBeDefined();
  const { host } = render(<ChannelAvatar channel={channel} />, { client });
  await expect.element(page.getByTestId('user-avatar')).toBeVisible();
  expect(host.querySelector('img')?.src).toBe(isShown ? people.ben.image : undefined);
});

// The count includes the current user: two invited people make a group of 3, and a named chat with
// nobody else has 1 person. An unnamed chat with one other member is called by that member's name.
test.each([
  [{ with: ['ben', 'max'] }, 'Group of 3'],
  [{ name: 'Notes', with: [] }, 'Notes, 1 person'],
  [{ with: ['max'] }, 'Max'],
])('the chat %j is read out as "%s"', async (chat, label) => {
  const { client, open, service } = await connect();
  render(<ChannelAvatar channel={await open(service.addChat(chat))} />, { client });
  await expect.element(page.getByLabelText(label, { exact: true })).toBeInTheDocument();
});

test('presence and messages redraw only the avatars that they change', async () => {
  const { client, open, service } = await connect();
  const { Counted, takeDraws } = createDrawCounter();
  const channels = { family: await open(), rose: await open(directCid('rose')) };
  // An image component that renders nothing loads no picture, so no load or error result can add
  // to the draw counts.
  const images = { ImageComponent: () => null };
  render(
    Object.entries(channels).map(([id, channel]) => (
      <Counted id={id} key={id}>
        <ChannelAvatar channel={channel} />
      </Counted>
    )),
    { client, components: images },
  );
  service.setUser({ id: 'rose', online: true });
  await expect.element(dot).toBeInTheDocument();
  // Takes away the draws from mounting and from Rose coming online, so the next call holds only
  // what follows.
  takeDraws();

  // The message goes out before the presence change, whose visible effect the test waits for. That
  // "family" is missing from the result shows that neither event redrew the group.
  service.say(channels.family.cid!, 'ben', { text: 'Hello' });
  service.setUser({ id: 'rose', online: false });
  await expect.element(dot).not.toBeInTheDocument();
  expect(takeDraws()).toEqual({ rose: 1 });
});

test('a value read from the client follows its events', async () => {
  const { client, open, service } = await connect();
  const channel = await open();
  const { result } = renderHook(() =>
    useSyncClientEventsToChannel({ channel, client, selector: ({ state }) => state.members.max?.user?.name }),
  );
  service.setUser({ id: 'max', name: 'Maximilian' });
  await expect.poll(() => result.current).toBe('Maximilian');
});
