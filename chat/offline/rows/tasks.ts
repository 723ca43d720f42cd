import type { PendingTask } from '../../../clients/chat';
import { type Row, type Storable, tables } from '../sql/schema';
import { fromJson, toJson } from './values';

/** The keys of a task become part of a statement's text, so only those that are columns pass. */
export const onlyTaskColumns = (fields: object): Storable<'pendingTasks'> =>
  Object.fromEntries(
    Object.entries(fields).filter(([key]) => Object.hasOwn(tables.pendingTasks.columns, key)),
  );

export const mapTaskToStorable = (task: PendingTask) =>
  onlyTaskColumns({ ...task, payload: toJson(task.payload), createdAt: new Date().toISOString() });

export const mapStorableToTask = (row: Row<'pendingTasks'>): PendingTask => ({
  channelId: row.channelId ?? undefined,
  channelType: row.channelType ?? undefined,
  id: row.id,
  messageId: row.messageId ?? undefined,
  payload: fromJson(row.payload, null),
  threadId: row.threadId ?? undefined,
  type: row.type ?? '',
});
