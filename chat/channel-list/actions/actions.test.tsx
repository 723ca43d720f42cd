/*
 * Exercises the channel and member actions in a real browser page against a test service. `setUp`
 * connects a client, opens a chat and renders a hook with it; the tests then call the operations
 * or items that the hook returns. Results are checked in three places: the channel's state, the
 * notices shown to the user and the calls that reached the service. Since updates arrive later,
 * many expectations poll instead of reading once.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ChatChannel } from '../../../clients/chat';
import { directCid, FAMILY_CID, makePickedFile } from '../../../clients/chat/testing';
import { connectClient, render, renderHook } from '../../testing';
import type { IconProps } from '../../ui/icons/IconProps';
import { useChannelPreviewDisplayName } from '../useChannelPreviewDisplayName';
import { useChannelMuteActive, useIsChannelPinned } from './channelFacts';
import { useMutedChannels, useMutedUsers } from './relations';
import { useChannelActionItems, useChannelActionItemsById } from './useChannelActionItems';
import { useChannelActions } from './useChannelActions';
import { useChannelMemberActionItems } from './useChannelMemberActionItems';

async function setUp<Value>(useValue: (channel: ChatChannel) => Value, cid = FAMILY_CID) {
  const { client, open, service } = await connectClient();
  const channel = await open(cid);
  const { result } = renderHook(() => useValue(channel), { client });
  // The value can be undefined at first, and tests use `result.current` right away.
  await expect.poll(() => result.current).toBeDefined();
  // A function, so that each call reads the notices of that moment, as "type message".
  const notices = () => client.notifications.notifications.map(({ message, type }) => `${type} ${message}`);
  return { channel, client, notices, result, service };
}

it('a direct chat that the other person has left stays theirs', async () => {
  // Builds a new array at every render, which the wait further down relies on.
  const useFacts = (channel: ChatChannel) => [
    useChannelPreviewDisplayName(channel),
    ...useChannelActionItems({ channel }).map(({ label }) => label),
  ];
  const { channel, result, service } = await setUp(useFacts, directCid('ben'));
  const before = result.current;
  // The service is given both halves of a departure: a member list without ben, and his id as the
  // one who departed.
  const members = service.chat(directCid('ben')).channel.members.filter(({ user_id }) => user_id !== 'ben');
  service.updateChat(directCid('ben'), { departed_id: 'ben', members });
  await expect.poll(() => channel.state.memberCount).toBe(1);
  // A new array proves that the hook has rendered again. Without this wait the next line could
  // compare the old array with itself.
  await expect.poll(() => result.current).not.toBe(before);
  expect(result.current).toEqual(before);
  // Makes sure the comparison began with the wording of a direct chat; a group would say 'Leave
  // Group'.
  expect(before).toContain('Leave Chat');
});

it("a mute item's glyph gets the caller's colour as its fill", async () => {
  const { client, open } = await connectClient();
  const channel = await open();
  // Draws nothing and records its props, so the test can see what finally reaches the glyph.
  const Mute = vi.fn((_: IconProps) => null);
  function MuteItem() {
    const { Icon } = useChannelActionItemsById({ channel }).mute!;
    return <Icon stroke="red" />;
  }
  render(<MuteItem />, { client, components: { icons: { Mute } } });
  // The stroke is turned into the fill and not passed on as well. The size is the default of 20,
  // as the caller gave none.
  expect(Mute.mock.lastCall?.[0]).toEqual({ fill: 'red', height: 20, width: 20 });
});

describe('the operations on a channel', () => {
  it('are undone by their opposites, and the hooks on pins and mutes follow', async () => {
    const { channel, client, notices, result } = await setUp((chat) => ({
      actions: useChannelActions(chat),
      facts: [useIsChannelPinned(chat), useMutedChannels()?.length, useMutedUsers().length],
    }));
    const { archive, muteChannel, pin, unarchive, unmuteChannel, unpin } = result.current.actions;
    // Archiving is read from the channel's state, the other facts from the hooks.
    const facts = () => [Boolean(channel.state.membership?.archived_at), ...result.current.facts];
    for (const operation of [archive, pin, muteChannel]) await operation();
    await client.moderation.mute({ target_ids: ['ben'] });
    // The number of muted channels is left open here, because others may be muted already. It is
    // noted next, and has to be one lower after unmuting.
    await expect.poll(facts).toEqual([true, true, expect.any(Number), 1]);
    const muted = result.current.facts[1] as number;
    // `unarchive` comes last on purpose: the final check looks at the latest notice.
    for (const operation of [unpin, unmuteChannel, unarchive]) await operation();
    await client.moderation.unmute({ target_ids: ['ben'] });
    await expect.poll(facts).toEqual([false, false, muted - 1, 0]);
    expect(notices().at(-1)).toBe('api:channel:unarchive:success Channel unarchived');
  });

  it('do not wait for `onSuccess`', async () => {
    const { result } = await setUp(useChannelActions);
    // This promise never settles, so the test would time out if `pin` awaited it.
    const onSuccess = vi.fn(() => new Promise(() => {}));
    await result.current.pin({ onSuccess });
    expect(onSuccess).toHaveBeenCalledOnce();
  });

  it('stay a success when `onSuccess` throws', async () => {
    // Silences the expected warning and lets the test count it; the original is put back even if
    // the test fails.
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    onTestFinished(() => warn.mockRestore());
    const { client, notices, result } = await setUp(useChannelActions);
    const onFailure = vi.fn();
    await result.current.archive({
      onFailure,
      onSuccess: () => {
        throw new Error('A fault of the caller');
      },
    });
    // Exactly one notice: the error thrown by the callback must not add a failure to the success
    // already reported.
    expect(notices()).toEqual(['api:channel:archive:success Channel archived']);
    expect(client.notifications.notifications[0]?.duration).toBeGreaterThan(0);
    expect(onFailure).not.toHaveBeenCalled();
    expect(warn).toHaveBeenCalledOnce();
  });

  it('hand a failed upload to `onFailure`, and leave the picture alone', async () => {
    const { notices, result, service } = await setUp(useChannelActions);
    // Has to come before `updateImage`, whose upload is meant to fail.
    service.fail('upload');
    const onFailure = vi.fn();
    // Awaited without a catch: the operation resolves despite the failure and reports it through
    // the callback.
    await result.current.updateImage(makePickedFile(), { onFailure });
    expect(notices()).toEqual(['api:channel:update-image:failed Failed to update channel image']);
    expect(onFailure).toHaveBeenCalledExactlyOnceWith(expect.any(Error));
    // The upload goes first, so a failed one must leave no update of the channel behind.
    expect(service.callsOf('updateChannel')).toEqual([]);
  });

  it('set and clear the name and the picture', async () => {
    const { channel, result, service } = await setUp(useChannelActions);
    const file = 'https://example.org/us.png';
    await result.current.updateName('Us');
    // The third argument does the upload in place of the client, which is why the service has seen
    // none afterwards.
    await result.current.updateImage(makePickedFile(), undefined, async () => ({ file }));
    expect(channel.data?.custom).toEqual({ image: file, name: 'Us' });
    expect(service.uploads).toEqual([]);

    // A name made of spaces counts as no name, and null removes the picture.
    await result.current.updateName('  ');
    await result.current.updateImage(null);
    // Accepts a missing key as well as an empty value, but fails if either the name or the picture
    // is still there.
    expect(channel.data?.custom?.name || channel.data?.custom?.image).toBeFalsy();
  });

  it('count the members that they remove and add, and block nobody in a group', async () => {
    const { notices, result } = await setUp(useChannelActions);
    // Leaves no trace in the exact list below, neither a success nor a failure, because a group
    // has no single other person to block.
    await result.current.blockUser();
    // Two ids and then one, to cover both the plural and the singular text.
    await result.current.removeMembers(['ben', 'max']);
    await result.current.addMembers(['ben']);
    expect(notices()).toEqual([
      'api:channel:remove-members:success 2 members removed',
      'api:channel:add-members:success 1 member added',
    ]);
  });
});

describe('the items of a channel', () => {
  it('lack pinning among the details, and can be rewritten', async () => {
    // Drops the first default item, the channel's mute, so the result shows that the app's
    // function has the last word.
    const getChannelActionItems = vi.fn(({ defaultItems }) => defaultItems.slice(1));
    const { result } = await setUp(
      (channel) => useChannelActionItems({ channel, getChannelActionItems, surface: 'details' }),
      directCid('rose'),
    );
    // The pin is missing because of the surface, not because of the rewrite.
    expect(result.current.map(({ id }) => id)).toEqual(['muteUser', 'block', 'leave']);
  });

  it("are the kit's again when the app takes its own away with null", async () => {
    const { result } = await setUp((channel) => [
      useChannelActionItems({ channel, getChannelActionItems: null }),
      useChannelMemberActionItems({
        channel,
        getChannelMemberActionItems: null,
        member: { user_id: 'ben', user: { id: 'ben' } },
      }),
    ]);
    // Four for the group: mute, pin, leave and delete. Three for the member: mute, block and
    // remove.
    expect(result.current.map((items) => items.length)).toEqual([4, 3]);
  });

  // A group and a direct chat, since `leaveQuestion` falls back on different names for them when
  // the channel has none.
  it.each([
    [FAMILY_CID, 'Family'],
    [directCid('rose'), 'Grandma Rose'],
  ])('name %s in the question before leaving', async (cid, name) => {
    const { result } = await setUp((channel) => useChannelActionItemsById({ channel }), cid);
    result.current.leave?.action();
    await expect.element(page.getByRole('alertdialog')).toHaveTextContent(`messages from ${name}.`);
  });

  it('ask before blocking someone by the name that they have by then', async () => {
    const { channel, result, service } = await setUp(
      (chat) => useChannelActionItemsById({ channel: chat }),
      directCid('ben'),
    );
    // Taken before the rename and called after it, so the new name can appear only if the item
    // looks the user up when pressed.
    const { block } = result.current;
    service.setUser({ id: 'ben', name: 'Benjamin' });
    // The rename has to reach the channel's state first, as the question reads it from there.
    await expect.poll(() => channel.state.members.ben?.user?.name).toBe('Benjamin');
    block?.action();
    await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Block Benjamin');
  });
});

it('a question that is answered after the screen has gone on to another chat is still about the first', async () => {
  const { client, open, service } = await connectClient();
  const [family, direct] = [await open(FAMILY_CID), await open(directCid('ben'))];
  const useItems = (channel: ChatChannel) => useChannelActionItemsById({ channel });
  const { rerender, result } = renderHook(useItems, { client, initialProps: family });
  // Opens the question for the family chat; the hook moves on to the direct chat while it is still
  // unanswered.
  result.current.leave?.action();
  rerender(direct);
  // An exact match, so that a longer label containing "Leave" isn't clicked instead.
  await page.getByRole('button', { exact: true, name: 'Leave' }).click();
  const left = () => service.callsOf('removeMembers').map(({ cid }) => cid);
  // Leaving reaches the service as a removal of members. A single cid shows that the direct chat
  // was not left too.
  await expect.poll(left).toEqual([FAMILY_CID]);
});

describe('the items of a member', () => {
  // Removal is offered in the group alone: ben has two items in the direct chat and three in
  // Family.
  it.each([
    ['anna', FAMILY_CID, []],
    ['ben', directCid('ben'), ['muteUser', 'block']],
    ['ben', FAMILY_CID, ['muteUser', 'block', 'removeMember']],
  ])('%s in %s', async (id, cid, ids) => {
    const { result } = await setUp(
      (channel) => useChannelMemberActionItems({ channel, member: channel.state.members[id]! }),
      cid,
    );
    expect(result.current.map((item) => item.id)).toEqual(ids);
  });

  // The index counts within mute, block and remove, so 1 is the block and 2 the removal.
  it.each([
    [1, 'Block', 'api:user:block:success User blocked'],
    [2, 'Remove', 'api:channel:remove-members:success 1 member removed'],
  ])('ask before item %i goes ahead with "%s"', async (index, name, notice) => {
    const member = { user: { id: 'max' }, user_id: 'max' };
    const { notices, result } = await setUp((channel) => useChannelMemberActionItems({ channel, member }));
    // Opens the question without doing anything yet; the notice can come only after the button is
    // clicked.
    result.current[index]?.action();
    await page.getByRole('button', { exact: true, name }).click();
    await expect.poll(notices).toEqual([notice]);
  });
});

it('counts a direct chat as muted while its other member is', async () => {
  const { client, result } = await setUp(useChannelMuteActive, directCid('ben'));
  // Shows that the channel itself is not muted, so the later true must come from the mute on ben.
  expect(result.current).toBe(false);
  await client.moderation.mute({ target_ids: ['ben'] });
  await expect.poll(() => result.current).toBe(true);
});
