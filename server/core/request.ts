import type { z } from 'zod';

type Fields<T> = T extends object ? { [Name in keyof T]-?: Fields<NonNullable<T[Name]>> } : T;

/**
 * A schema drops the fields that it does not name, and an optional one would go without a word. `takes` is never set:
 * through it the type check compares the fields of an operation's schema with those of its request.
 */
export interface Takes<Request> {
  schema: z.ZodType<Request>;
  takes?: Fields<Request>;
}

export const taking = <Request>(schema: z.ZodType<Request>): Takes<Request> => ({ schema });
