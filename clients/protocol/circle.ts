import type { PushNotice } from './push';

/** The circle's operations stand below this path, each under its name. */
export const API_PATH = '/api';

export interface PersonRecord {
  id: string;
  name: string;
  /** "member", "waiting", or any other text for someone who was refused. */
  status: string;
  admin: boolean;
}

export interface MeRecord extends PersonRecord {
  /** Proves a member to the message service, and runs out. */
  chatToken?: string;
}

type Operation<Request, Answer> = { request: Request; answer: Answer };
type Admission<Claim> = Operation<Claim & { device?: string }, { session: string }>;
type OnPerson<Answer = object> = Operation<{ id: string }, Answer>;

/**
 * Those that take nothing are fetched with GET, the others posted as JSON. An admission gives a session, which is the
 * bearer of all the others.
 */
export interface CircleOperations {
  join: Admission<{ name: string }>;
  /** Makes or signs in the admin. */
  setup: Admission<{ key: string; name: string }>;
  recover: Admission<{ code: string }>;
  me: Operation<undefined, MeRecord>;
  /** What the clients of the services and of push are made with. */
  config: Operation<undefined, { dravelKey: string; pushKey: string }>;
  /** The messages that lately went from the caller's chats. An unchanged list is answered with 304. */
  hidden: Operation<undefined, { ids: string[] }>;
  /** Takes the ids of the pushes that reached the caller's phone, and gives what else it was sent and is still news. */
  pushes: Operation<{ arrived: string[] }, { notices: Required<PushNotice>[] }>;
  /** Members and those who wait; this and the rest but "signout" are the admin's. */
  people: Operation<undefined, { people: PersonRecord[] }>;
  accept: OnPerson;
  decline: OnPerson;
  remove: OnPerson;
  /** A code for "recover". */
  code: OnPerson<{ code: string }>;
  signout: Operation<object, object>;
}

export type CircleOperationName = keyof CircleOperations;
export type CircleRequestOf<Name extends CircleOperationName> = CircleOperations[Name]['request'];
export type CircleAnswerOf<Name extends CircleOperationName> = CircleOperations[Name]['answer'];

/** The body of every refusal: a sentence that is shown to the user unchanged. */
export interface Refusal {
  error: string;
  /** The admin has removed the person whose session this was: no code brings them back. */
  was_removed?: boolean;
}

/** What a proxy says while the server restarts. It counts as no answer: the request may have been carried out. */
export const isGatewayStatus = (status: number): boolean => status >= 502 && status <= 504;
