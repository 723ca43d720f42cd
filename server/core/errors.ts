/*
 * Gives whatever goes wrong in a request one JSON form: a status and an `error` sentence. Code
 * that refuses throws `Refused`, as `parse` does for bad input. `answerError` passes what it is
 * given through `refusalFor`, which keeps a `Refused` as it is and maps the rest by code or
 * status.
 */
import type { FastifyError, FastifyReply, FastifyRequest } from 'fastify';
import type { z } from 'zod';
import type { Refusal } from '../../clients/protocol';

/** A refusal. Its message is a sentence that the user sees unchanged. */
export class Refused extends Error {
  constructor(
    readonly status: number,
    sentence: string,
    readonly details: Omit<Refusal, 'error'> = {},
  ) {
    super(sentence);
  }
}

/**
 * A path of `content` and `text` gives "content.text". The cut at 60 characters bounds the
 * sentence even when a key was chosen by the sender.
 */
const wrongField = ({ path = [] }: { path?: PropertyKey[] }) =>
  path.length > 0
    ? `The request's "${path.join('.').slice(0, 60)}" is missing or not valid.`
    : 'The request could not be read.';

/** Checks outside input. A rule without a sentence of its own gets one that names the field. */
export function parse<Schema extends z.ZodType>(schema: Schema, input: unknown): z.output<Schema> {
  const result = schema.safeParse(input, { error: wrongField });
  if (result.success) return result.data;
  throw new Refused(400, result.error.issues[0]?.message ?? wrongField({}));
}

export const NOT_FOUND = 'There is nothing at this address.';
export const TOO_LARGE = 'That is too large to send.';

export const tooMuch = () => new Refused(429, 'Too much was asked for at once. Try again in a moment.');

export const diskFull = () => new Refused(507, "Vinto's server is full. Ask the admin to make room on it.");

const SENTENCES: Record<number, string> = {
  404: NOT_FOUND,
  413: TOO_LARGE,
  415: 'The request must be sent as JSON.',
};

export function refusalFor(error: FastifyError): Refused {
  if (error instanceof Refused) return error;
  // Asked before the status, since these errors carry none and would end as a 500.
  if (error.code === 'SQLITE_FULL' || error.code === 'ENOSPC') return diskFull();
  const status = error.statusCode ?? 500;
  if (status >= 400 && status < 500) return new Refused(status, SENTENCES[status] ?? wrongField({}));
  // Only what no rule above explains is logged, and its own message stays out of the answer.
  console.error(error);
  return new Refused(500, 'Something went wrong on the server. Try again later.');
}

export function answerError(error: FastifyError, _request: FastifyRequest, reply: FastifyReply) {
  const { status, message, details } = refusalFor(error);
  reply
    .status(status)
    .type('application/json')
    .send({ error: message, ...details } satisfies Refusal);
}
