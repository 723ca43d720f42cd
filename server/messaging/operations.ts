import { z } from 'zod';
import type { AnswerOf, OperationName, RequestOf } from '../../clients/protocol';
import { readLink } from '../links/readLink';
import { channelOperations } from './channels/operations';
import { draftOperations } from './drafts';
import { address } from './fields';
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
  [Name in OperationName]: Operation<RequestOf<Name>, AnswerOf<Name>>;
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
  // Of an address that no message may name there is no card, which would keep the message from being sent.
  readLink: reading(z.object({ url: address }), (service, { url }, { userId }) =>
    readLink(service, userId, url),
  ),
};
