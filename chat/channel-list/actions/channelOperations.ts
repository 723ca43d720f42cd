/*
 * Describes what can be asked of the service for one channel, without asking it yet. Each
 * operation is a function from a channel and the tools to an `Operation`: a deferred `call`
 * together with the notices for its two outcomes. The runner in `operations.ts` makes this plan,
 * awaits `call` and then shows `done` or `failed`, so errors are left to reach it and are not
 * caught here. Operations that need more input, such as member ids or a name, take it first and
 * return the function that the runner expects.
 */
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import type { Translator } from '../../root/i18n/translator';
import { getOtherUserInDirectChannel } from './channelFacts';
import type { Notice, Operation, Tools } from './operations';
import type { UserOperation } from './useUserActions';

/**
 * Undefined means that there is nothing to do for this channel: the runner then returns without a
 * call, a notice or a callback.
 */
export type ChannelOperation = (channel: ChatChannel, tools: Tools) => Operation | undefined;
/**
 * Derived from the client's own parameter, so a change of what `uploadImage` accepts shows up here
 * as a type error.
 */
export type ChannelImage = Parameters<DravelChat['uploadImage']>[0]['file'];
export type UploadChannelImage = (image: ChannelImage) => Promise<{ file: string }>;

// The two directions of a switch fail under one name.
const pinFailed = (t: Translator): Notice => [
  'api:channel:pin',
  t('channel.pinUpdateFailed.error', 'Failed to update channel pinned status'),
];
const archiveFailed = (t: Translator): Notice => [
  'api:channel:archive',
  t('channel.archiveUpdateFailed.error', 'Failed to update channel archive status'),
];
const muteFailed = (t: Translator): Notice => [
  'api:channel:mute',
  t('channel.muteUpdateFailed.error', 'Failed to update channel mute status'),
];

/**
 * Gives both notices one type. The runner appends the outcome, so 'api:channel:leave' goes out as
 * 'api:channel:leave:success' or 'api:channel:leave:failed'.
 */
const notices = (type: string, done: string, failed: string): Omit<Operation, 'call'> => ({
  done: [type, done],
  failed: [type, failed],
});

export const pin: ChannelOperation = (channel, { t }) => ({
  call: () => channel.pin(),
  done: ['api:channel:pin', t('channel.pinned.text', 'Channel pinned')],
  failed: pinFailed(t),
});

export const unpin: ChannelOperation = (channel, { t }) => ({
  call: () => channel.unpin(),
  done: ['api:channel:unpin', t('channel.unpinned.text', 'Channel unpinned')],
  failed: pinFailed(t),
});

export const archive: ChannelOperation = (channel, { t }) => ({
  call: () => channel.archive(),
  done: ['api:channel:archive', t('channel.archived.text', 'Channel archived')],
  failed: archiveFailed(t),
});

export const unarchive: ChannelOperation = (channel, { t }) => ({
  call: () => channel.unarchive(),
  done: ['api:channel:unarchive', t('channel.unarchived.text', 'Channel unarchived')],
  failed: archiveFailed(t),
});

export const mute: ChannelOperation = (channel, { t }) => ({
  call: () => channel.mute(),
  done: ['api:channel:mute', t('channel.muted.text', 'Channel muted')],
  failed: muteFailed(t),
});

export const unmute: ChannelOperation = (channel, { t }) => ({
  call: () => channel.unmute(),
  done: ['api:channel:unmute', t('channel.unmuted.text', 'Channel unmuted')],
  failed: muteFailed(t),
});

export const leave: ChannelOperation = (channel, { client: { userId }, t }) => {
  // Leaving is removing oneself from the members, which takes the current user's own id. While
  // there is none, the operation is skipped silently.
  if (!userId) return undefined;
  return {
    call: () => channel.removeMembers({ members: [userId] }),
    ...notices(
      'api:channel:leave',
      t('channel.left.text', 'Left channel'),
      t('channel.leaveFailed.error', 'Failed to leave channel'),
    ),
  };
};

export const deleteChannel: ChannelOperation = (channel, { t }) => ({
  call: () => channel.delete(),
  ...notices(
    'api:channel:delete',
    t('channel.deleted.text', 'Channel deleted'),
    t('channel.deleteFailed.error', 'Failed to delete channel'),
  ),
});

/**
 * The count chooses the text: in English one id gives "1 member added" and three give "3 members
 * added". It counts the ids that were passed in, not what the service changed.
 */
export const addMembers =
  (members: string[]): ChannelOperation =>
  (channel, { t }) => ({
    call: () => channel.addMembers({ members }),
    ...notices(
      'api:channel:add-members',
      t('channel.membersAdded.text', {
        count: members.length,
        defaultValue_one: '{{count}} member added',
        defaultValue_other: '{{count}} members added',
      }),
      t('channel.addMembersFailed.error', 'Failed to add members'),
    ),
  });

export const removeMembers =
  (members: string[]): ChannelOperation =>
  (channel, { t }) => ({
    call: () => channel.removeMembers({ members }),
    ...notices(
      'api:channel:remove-members',
      t('channel.membersRemoved.text', {
        count: members.length,
        defaultValue_one: '{{count}} member removed',
        defaultValue_other: '{{count}} members removed',
      }),
      t('channel.removeMembersFailed.error', 'Failed to remove members'),
    ),
  });

export const updateName =
  (name: string): ChannelOperation =>
  (channel, { t }) => ({
    // A name of blanks alone removes the field instead of storing the blanks. Any other name is
    // stored as typed: " Trip " keeps its outer spaces, because `trim` serves only for the test.
    call: () => channel.updatePartial(name.trim() ? { set: { name } } : { unset: ['name'] }),
    ...notices(
      'api:channel:update-name',
      t('channel.nameUpdated.text', 'Channel name updated'),
      t('channel.nameUpdateFailed.error', 'Failed to update channel name'),
    ),
  });

export const updateImage =
  (image: ChannelImage | null, upload?: UploadChannelImage): ChannelOperation =>
  (channel, { client, t }) => ({
    // Upload and update both stay inside `call`, so that a failed upload is reported like a failed
    // update. The update is then not sent, and the channel keeps its old image.
    async call() {
      if (!image) return channel.updatePartial({ unset: ['image'] });
      const { name, type, uri } = image;
      // An upload given by the app gets the image object as it is, while the client's own gets
      // just these three fields. Both must answer with `file`, which becomes the channel's image.
      const { file } = await (upload ? upload(image) : client.uploadImage({ file: { name, type, uri } }));
      return channel.updatePartial({ set: { image: file } });
    },
    ...notices(
      'api:channel:update-image',
      t('channel.imageUpdated.text', 'Channel image updated'),
      t('channel.imageUpdateFailed.error', 'Failed to update channel image'),
    ),
  });

export const onOtherMember =
  (operation: UserOperation): ChannelOperation =>
  (channel, tools) => {
    // Looked up when the operation is run, so it concerns whoever is the other member at that
    // moment. If no user with an id is found, nothing is called or reported.
    const user = getOtherUserInDirectChannel(channel)?.user;
    return user?.id ? operation(user, tools) : undefined;
  };
