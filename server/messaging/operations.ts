import type { AnswerOf, OperationName } from '../../clients/protocol';
import { channelOperations } from './channels/operations';
import { draftOperations } from './drafts';
import { messageOperations } from './messages/operations';
import { reactionOperations } from './messages/reactions';
import type { Operation } from './operation';
import { readOperations } from './reads/operations';
import { reminderOperations } from './reminders';
import { threadOperations } from './threads';
import { userOperations } from './users/operations';

export const OPERATIONS: {
  [Name in Exclude<OperationName, 'readLink'>]: Operation<unknown, AnswerOf<Name>>;
} = {
  ...userOperations,
  ...channelOperations,
  ...readOperations,
  ...messageOperations,
  ...reactionOperations,
  ...threadOperations,
  ...draftOperations,
  ...reminderOperations,
};
