/*
 * Mutes, unmutes, blocks and unblocks one user. The plans in `userOperations` are used in two
 * ways: the hook here binds them to a given user, and the channel actions apply them to the other
 * member of a direct chat. In both cases the operation runner makes the call and shows the notice.
 */
import { useMemo } from 'react';
import type { ChatUser } from '../../../clients/chat';
import {
  type ActionCallbacks,
  type Notice,
  type Operation,
  type Tools,
  useOperationRunner,
} from './operations';

type User = Pick<ChatUser, 'id' | 'name'>;
export type UserOperation = (user: User, tools: Tools) => Operation;

/**
 * Blocking and unblocking fail under one type and text, unlike muting and unmuting, which each
 * have their own.
 */
const blockFailed = ({ t }: Tools): Notice => [
  'api:user:block',
  t('channel.blockUserFailed.error', 'Failed to block user'),
];

/**
 * `satisfies` checks the entries and types their parameters but keeps the exact keys, so a
 * misspelt operation name is a type error.
 */
export const userOperations = {
  blockUser: ({ id }, tools) => ({
    call: () => tools.client.blockUser(id),
    done: ['api:user:block', tools.t('channel.userBlocked.text', 'User blocked')],
    failed: blockFailed(tools),
  }),
  // The notice falls back to the id: a user "ben" without a name, or with an empty one, gives "ben
  // has been muted".
  muteUser: ({ id, name }, { client, t }) => ({
    call: () => client.moderation.mute({ target_ids: [id] }),
    done: ['api:user:mute', t('message.userMuted.text', '{{ user }} has been muted', { user: name || id })],
    failed: ['api:user:mute', t('message.muteUser.error', 'Error muting a user ...')],
  }),
  unblockUser: ({ id }, tools) => ({
    call: () => tools.client.unblockUser(id),
    done: ['api:user:unblock', tools.t('channel.userUnblocked.text', 'User unblocked')],
    failed: blockFailed(tools),
  }),
  unmuteUser: ({ id, name }, { client, t }) => ({
    call: () => client.moderation.unmute({ target_ids: [id] }),
    done: [
      'api:user:unmute',
      t('message.userUnmuted.text', '{{ user }} has been unmuted', { user: name || id }),
    ],
    failed: ['api:user:unmute', t('message.unmuteUser.error', 'Error unmuting a user ...')],
  }),
} satisfies Record<string, UserOperation>;

export type UserActions = ReturnType<typeof useUserActions>;

/** The operations on one user. Each reports its outcome as a notification; the table keeps its identity while the user does. */
export function useUserActions(user?: User | null) {
  // The key is the id, not the object, so a fresh object for the same user keeps the actions'
  // identity while they act on the newest data. A user without an id counts as none, and the
  // actions then do nothing. Here an action's promise also waits for its callback to end.
  const run = useOperationRunner(
    user?.id ? user : undefined,
    { context: { user }, emitter: 'UserActions' },
    { awaitsCallbacks: true, key: user?.id },
  );
  return useMemo(() => {
    const action = (operation: UserOperation) => (callbacks?: ActionCallbacks) => run(operation, callbacks);
    return {
      blockUser: action(userOperations.blockUser),
      muteUser: action(userOperations.muteUser),
      unblockUser: action(userOperations.unblockUser),
      unmuteUser: action(userOperations.unmuteUser),
    };
  }, [run]);
}
