import type { z } from 'zod';
import type { Written } from '../../clients/protocol';
import type { Caller } from '../circle/ChatTokens';
import type { Takes } from '../core/request';
import type { Service } from './service';
import { requireRoomFor } from './storedBytes';

export interface Operation<Request, Answer> extends Takes<Request> {
  run(service: Service, request: Request, caller: Caller): Answer | Promise<Answer>;
}

type Work<Request, Answer> = (service: Service, request: Request, caller: Caller) => Answer;

export const reading = <Request, Answer>(
  schema: z.ZodType<Request>,
  run: Work<Request, Answer | Promise<Answer>>,
): Operation<Request, Answer> => ({
  schema,
  async run(service, request, caller) {
    await service.shares.takeTurn(caller.userId);
    return service.db.read(() => {
      service.tokens.requireSignedIn(caller);
      return run(service, request, caller);
    });
  },
});

/**
 * For what must go on when the disk is full: it frees room, or changes rows that are there. `work` checks and stores in
 * one transaction; the answer waits for the commit and carries the caller's events.
 */
export const alwaysWriting = <Request, Answer>(
  schema: z.ZodType<Request>,
  work: Work<Request, Answer>,
): Operation<Request, Answer & Written> => ({
  schema,
  run: (service, request, caller) =>
    service.db.write(() => {
      service.tokens.requireSignedIn(caller);
      return service.journal.collect(caller.userId, () => work(service, request, caller));
    }, caller.userId),
});

/** The same for what takes room. */
export const writing = <Request, Answer>(
  schema: z.ZodType<Request>,
  work: Work<Request, Answer>,
): Operation<Request, Answer & Written> =>
  alwaysWriting(schema, (service, request, caller) => {
    requireRoomFor(service, caller.userId);
    return work(service, request, caller);
  });
