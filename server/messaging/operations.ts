import { z } from 'zod';
import type { AnswerOf, OperationName } from '../../clients/protocol';
import { readLink } from '../links/readLink';
import { channelOperations } from './channels/operations';
import { draftOperations } from './drafts';
import { messageOperations } from './messages/operations';
import { reactionOperations } from './messages/reactions';
import { type Operation, reading } from './operation';
import { pollOperations } from './polls/operations';
import { readOperations } from './reads/operations';
import { reminderOperations } from './reminders';
import { searchOperations } from './search/operations';
import { threadOperations } from './threads';
import { userOperations } from './users/operations';

export const OPERATIONS: {
  [Name in OperationName]: Operation<unknown, AnswerOf<Name>>;
} = {
  ...userOperations,
  ...channelOperations,
  ...readOperations,
  ...messageOperations,
  ...reactionOperations,
  ...pollOperations,
  ...searchOperations,
  ...threadOperations,
  ...draftOperations,
  ...reminderOperations,
  readLink: reading(z.object({ url: z.string().max(4096) }), ({ files }, { url }, { userId }) =>
    readLink(files, userId, url),
  ),
};
