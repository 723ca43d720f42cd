/*
 * Keeps the queue of actions that wait to be sent. A new task first removes the draft tasks it
 * makes pointless, and adding it returns a function that takes it out again. Tasks can also be
 * changed or deleted by id, dropped by message, and read back in the order of their creation.
 */
import type { OfflineStorage, PendingTask, PreparedQuery } from '../../../clients/chat';
import { mapStorableToTask, mapTaskToStorable, onlyTaskColumns } from '../rows/tasks';
import { createDeleteQuery, createUpdateQuery, createUpsertQuery } from '../sql/builders';
import { lacksKey, report, runBatch, runSingle, selectRows } from './run';

const DRAFT_TYPES = ['create-draft', 'delete-draft'];

/** Of the drafts of one channel or thread only the latest waits. */
function supersededBy({ channelId, channelType, threadId, type }: PendingTask): PreparedQuery[] {
  // Tasks of other types replace nothing, and a draft whose channel is not fully known must not
  // remove those of others.
  if (!DRAFT_TYPES.includes(type) || lacksKey(channelId, channelType)) return [];
  // Both draft types go, whichever the new one is: a delete-draft after a create-draft of the same
  // thread leaves just the delete-draft.
  const [sql, params] = createDeleteQuery('pendingTasks', { channelId, channelType, type: DRAFT_TYPES });
  // Compared by IS, so that a draft outside any thread matches rows with a null threadId. Its
  // value goes last, like its question mark.
  return [[`${sql} AND threadId IS ?`, [...params, threadId ?? null]]];
}

/** Of all tasks with this content. One without a channel would stay for ever if it were compared by "=". */
function removalOf({ channelId, channelType, payload, type }: ReturnType<typeof mapTaskToStorable>) {
  const content = { channelId, channelType, payload, type };
  const clauses = Object.keys(content).map((column) => `${column} IS ?`);
  // Taken from the same object as the clauses, so values and question marks line up.
  const values = Object.values(content).map((value) => value ?? null);
  return [`DELETE FROM pendingTasks WHERE ${clauses.join(' AND ')}`, values] satisfies PreparedQuery;
}

export const addPendingTask: OfflineStorage['addPendingTask'] = async (task) => {
  report('addPendingTask', task);
  // Mapped once and kept, so that the returned function looks for exactly the values that were
  // stored.
  const row = mapTaskToStorable(task);
  // The removal has to precede the insert, or it would take the new draft task too. One batch
  // holds both.
  await runBatch([...supersededBy(task), createUpsertQuery('pendingTasks', row)]);
  return async () => {
    report('deletePendingTaskAfterAddition', task);
    return runBatch([removalOf(row)]);
  };
};

export const updatePendingTask: OfflineStorage['updatePendingTask'] = async ({ id, task }) => {
  report('updatePendingTask', { id, task });
  // The creation time is left as it was, so a changed task keeps its place in the queue.
  const { createdAt: _createdAt, id: _id, ...changes } = mapTaskToStorable(task);
  return lacksKey(id) ? [] : runSingle(createUpdateQuery('pendingTasks', changes, { id }));
};

export const deletePendingTask: OfflineStorage['deletePendingTask'] = async ({ id }) => {
  report('deletePendingTask', { id });
  return lacksKey(id) ? [] : runSingle(createDeleteQuery('pendingTasks', { id }));
};

/**
 * Removes all tasks of the message, whatever their type. Without a message id it does nothing.
 */
export const dropPendingTasks: OfflineStorage['dropPendingTasks'] = async ({ execute, messageId }) => {
  report('dropPendingTasks', { messageId });
  return lacksKey(messageId) ? [] : runBatch([createDeleteQuery('pendingTasks', { messageId })], execute);
};

export const getPendingTasks: OfflineStorage['getPendingTasks'] = async (conditions = {}) => {
  report('getPendingTasks', { conditions });
  // Sorted by creation time, because later actions can build on earlier ones. Without conditions
  // the whole queue is returned.
  return (await selectRows('pendingTasks', onlyTaskColumns(conditions), { createdAt: 1 })).map(
    mapStorableToTask,
  );
};
