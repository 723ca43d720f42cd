/*
 * Carries out what a user chooses for a message: copying, deleting, flagging, quoting, pinning,
 * reacting and the toggles on its author. Each handler calls now() for the present scene and
 * passes it to a small function, which picks the operation and mostly runs it through
 * runAndReport, so that its outcome becomes a notice. Banning and sending again are not wrapped in
 * this way, and their failures go to the caller.
 */
import type { ChatChannel, ChatUser, DravelChat, Message } from '../../../clients/chat';
import type { MessageActionHandlers } from '../../root/contexts/MessageContext';
import { getTranslatedMessage } from '../../root/i18n/translatedMessage';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { isMutedByOwnUser } from '../../root/state-hooks/mutedUsers';
import type { MessageOperations } from '../useMessageOperations';
import { type Reporter, reportFailure, reportSuccess, runAndReport } from './outcomes';
import { askToDelete, askToFlag } from './questions';

export interface MessageActionInputs
  extends Pick<MessageOperations, 'deleteMessage' | 'deleteReaction' | 'retrySendMessage' | 'sendReaction'> {
  channel?: ChatChannel;
  client: DravelChat;
  message: Message;
  setEditingState: (message: Message) => void;
  setQuotedMessage: (message: Message) => void;
}

/** All that the handlers act on, as it is at the moment of a call. */
interface Scene extends MessageActionInputs, Reporter {
  focusInputForScreenReader: () => void;
  startEditing: (message: Message) => void;
  userLanguage: string;
}

/**
 * Reads the list as it stands at the call. Without a user the answer is false.
 */
export const isUserBlocked = (client: DravelChat, user?: ChatUser) =>
  user !== undefined && client.blockedUsers.getLatestValue().userIds.includes(user.id);

/**
 * Copies the text in the user's language where there is a translation. A message without text, or
 * a platform without a clipboard function, ends this with no notice.
 */
function copy(scene: Scene) {
  const { text } = getTranslatedMessage(scene.message, scene.userLanguage);
  if (!text) return;
  NativeHandlers.setClipboardString?.(text, {
    onFailure: (error) => reportFailure(scene, 'copy', error),
    onSuccess: () => reportSuccess(scene, 'copy'),
  });
}

const deleteForAll = (scene: Scene) =>
  runAndReport(scene, 'delete', () => scene.deleteMessage(scene.message));

async function deleteForMe(scene: Scene) {
  const { deleteMessage, message } = scene;
  // Without an id nothing is sent and nothing is told.
  if (message.id)
    await runAndReport(scene, 'deleteForMe', () => deleteMessage(message, { delete_for_me: true }));
}

const flag = (scene: Scene) =>
  runAndReport(scene, 'flag', () => scene.client.moderation.flagMessage({ message_id: scene.message.id }));

async function markUnread(scene: Scene) {
  const { channel, message } = scene;
  if (channel && message.id)
    await runAndReport(scene, 'markUnread', () => channel.markUnread({ message_id: message.id }));
}

function quote({ focusInputForScreenReader, message, setQuotedMessage }: Scene) {
  setQuotedMessage(message);
  focusInputForScreenReader();
}

/**
 * The direction comes from the author as recorded on the message: banned true leads to unbanUser,
 * false or absent to a ban. A rejection is passed on, so the caller has to deal with it.
 */
async function toggleBan({ client, message: { user } }: Scene) {
  if (!user) return;
  await (user.banned ? client.unbanUser(user.id) : client.moderation.ban({ target_user_id: user.id }));
}

async function toggleBlock(scene: Scene, user?: ChatUser) {
  const { client } = scene;
  if (!user) return;
  // The client's list decides, not the message, so the choice is right even if the message is
  // older than the last block.
  if (isUserBlocked(client, user)) await runAndReport(scene, 'unblock', () => client.unblockUser(user.id));
  else await runAndReport(scene, 'block', () => client.blockUser(user.id));
}

async function toggleMute(scene: Scene) {
  const { client, message } = scene;
  const id = message.user?.id;
  if (!id) return;
  // The word serves twice, as the name of the moderation method and as the key of the outcome to
  // report, so the two have to stay the same.
  const operation = isMutedByOwnUser(client, id) ? 'unmute' : 'mute';
  await runAndReport(scene, operation, () => client.moderation[operation]({ target_ids: [id] }));
}

function togglePin(scene: Scene) {
  const { client, message } = scene;
  return message.pinned
    ? runAndReport(scene, 'unpin', () => client.unpinMessage(message))
    : runAndReport(scene, 'pin', () => client.pinMessage(message));
}

async function toggleReaction(scene: Scene, type: string) {
  const { channel, client, deleteReaction, message, sendReaction } = scene;
  // With an own "like" on the message, toggling "like" deletes it, while toggling "love" sends a
  // new reaction. An entry of another user is warned about and does not count as given.
  const isGiven = message.own_reactions?.some((reaction) => {
    if (reaction.user?.id === client.userId) return reaction.type === type;
    console.warn('message.own_reactions contained reactions from a different user, this indicates a bug');
    return false;
  });
  if (channel && message.id)
    await runAndReport(scene, 'react', () => (isGiven ? deleteReaction : sendReaction)(type, message.id));
}

function askAbout(now: () => Scene, ask: typeof askToDelete, work: (scene: Scene) => unknown) {
  const { message, t } = now();
  // The work runs only if the question's button is pressed. A message without an id raises no
  // question.
  if (message.id) ask(t, () => work(now()));
}

/**
 * Takes a function instead of a scene so that one set of handlers can be kept while messages,
 * language and callbacks change.
 */
export const createMessageActionHandlers = (now: () => Scene): MessageActionHandlers => ({
  handleCopyMessage: () => copy(now()),
  handleDeleteForMeMessage: () => deleteForMe(now()),
  handleDeleteMessage: () => askAbout(now, askToDelete, deleteForAll),
  handleEditMessage: () => now().startEditing(now().message),
  handleFlagMessage: () => askAbout(now, askToFlag, flag),
  handleMarkUnreadMessage: () => markUnread(now()),
  handleQuotedReplyMessage: () => quote(now()),
  handleResendMessage: () => now().retrySendMessage(now().message),
  handleToggleBanUser: () => toggleBan(now()),
  handleToggleBlockUser: (user) => toggleBlock(now(), user),
  handleToggleMuteUser: () => toggleMute(now()),
  handleTogglePinMessage: () => togglePin(now()),
  handleToggleReaction: (type) => toggleReaction(now(), type),
});
