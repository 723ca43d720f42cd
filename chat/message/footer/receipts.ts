/*
 * Answers, for one message, whether others have received or read it, and which members those are.
 * The hooks read the channel's receipts tracker through a selector over its snapshot store. For
 * yes or no, the message's time is held against one reference in the snapshot; for the members,
 * the tracker itself makes the list.
 */
import { useCallback } from 'react';
import type { Member, Message, ReceiptsSnapshot } from '../../../clients/chat';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { covers } from '../../root/message-preview/useMessageDeliveryStatus';
import { useStateStore } from '../../root/useStateStore';

interface Subject {
  message?: Partial<Pick<Message, 'created_at' | 'id'>>;
}

/**
 * One shared array, so that an empty answer keeps the same identity from one selection to the
 * next. Nothing may be added to it.
 */
const NOBODY: Member[] = [];

function useIsCovered(reference: keyof ReceiptsSnapshot, { message }: Subject): boolean {
  const { snapshotStore } = useChannelContext().channel.messageReceiptsTracker;
  // A missing time becomes NaN, which is neither below, above nor equal to any number, whereas 0
  // would pass for a very early message.
  const createdAt = message?.created_at ?? Number.NaN;
  const select = useCallback(
    (receipts: ReceiptsSnapshot) => Boolean(covers(receipts[reference], createdAt)),
    [createdAt, reference],
  );
  return useStateStore(snapshotStore, select);
}

function useMembers(question: 'deliveredForMessage' | 'readersForMessage', { message }: Subject): Member[] {
  const tracker = useChannelContext().channel.messageReceiptsTracker;
  const { created_at: timestamp = Number.NaN, id: msgId } = message ?? {};
  // The snapshot is not used as an argument here: the store tells when to select, and the tracker
  // gives the answer. A message with an id but no time gets NOBODY without a call to the tracker.
  const select = useCallback(
    () => ({
      members: msgId && Number.isFinite(timestamp) ? tracker[question]({ msgId, timestamp }) : NOBODY,
    }),
    [msgId, question, timestamp, tracker],
  );
  return useStateStore(tracker.snapshotStore, select).members;
}

export const useIsMessageDeliveredToOthers = (subject: Subject) =>
  useIsCovered('lastDeliveredRefByOthers', subject);

export const useIsMessageReadByOthers = (subject: Subject) => useIsCovered('lastReadRefByOthers', subject);

/** The other members whose phones have the message. */
export const useMessageDeliveredData = (subject: Subject) => useMembers('deliveredForMessage', subject);

/** The other members who have read the message. */
export const useMessageReadData = (subject: Subject) => useMembers('readersForMessage', subject);
