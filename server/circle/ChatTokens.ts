import type { FastifyRequest } from 'fastify';
import { jwtVerify, SignJWT } from 'jose';
import { nsToDate, type TimestampNS } from '../../clients/protocol';
import { type Clock, HOUR, SECOND } from '../core/clock';
import type { Database } from '../core/Database';
import { Refused } from '../core/errors';
import { hashOf } from '../core/secrets';
import type { Circle } from './Circle';

/** A member of the circle on one phone. */
export interface Caller {
  userId: string;
  /** Of the phone's sign-in, a row of `sessions`: the next sign-in has another. */
  phoneId: string;
}

type Claims = Caller & { expiresAt: TimestampNS };

const LIFETIME = HOUR;
const MAX_REMEMBERED = 1000;

/** A refusal that a fresh token will mend. */
export class TokenExpired extends Refused {
  constructor() {
    super(401, 'Your sign-in has run out. Try again.');
  }
}

export const signedOut = (was_removed?: boolean) =>
  new Refused(401, 'You are signed out. Sign in again.', { was_removed });

export const bearerOf = (request: FastifyRequest) =>
  /^Bearer (\S+)$/i.exec(request.headers.authorization ?? '')?.[1] ?? '';

/** A chat token holds until it runs out or its phone is signed out, whichever comes first. */
export class ChatTokens {
  /** Names this circle's services to their clients. It is no secret. */
  readonly serviceKey: string;
  private readonly key: Uint8Array;
  // Checking a signature costs more than storing a message.
  private readonly verified = new Map<string, Claims>();

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
    private readonly circle: Circle,
    key: string,
  ) {
    this.key = Buffer.from(key);
    this.serviceKey = hashOf(`service key ${key}`).slice(0, 16);
  }

  issue({ userId, phoneId }: Caller): Promise<string> {
    return new SignJWT({ sid: phoneId })
      .setProtectedHeader({ alg: 'HS256' })
      .setSubject(userId)
      .setExpirationTime(nsToDate(this.clock.now() + LIFETIME))
      .sign(this.key);
  }

  /** Who sent this request, if their token was checked before. */
  userOf(request: FastifyRequest): string | undefined {
    return this.verified.get(bearerOf(request))?.userId;
  }

  /** Who sent this request; refuses with 401. The work that follows begins with `requireSignedIn`. */
  authenticate(request: FastifyRequest): Promise<Caller> {
    return this.readCaller(bearerOf(request));
  }

  async verify(token: string): Promise<Caller> {
    const caller = await this.readCaller(token);
    this.requireSignedIn(caller);
    return caller;
  }

  /** Inside the work: the phone may have been signed out since the request came. */
  requireSignedIn({ phoneId }: Caller) {
    if (!this.db.get('SELECT 1 FROM sessions WHERE id = ?', phoneId)) throw signedOut();
  }

  private async readCaller(token: string): Promise<Caller> {
    const claims = this.verified.get(token) ?? (await this.readClaims(token));
    if (claims.expiresAt <= this.clock.now()) throw new TokenExpired();
    return claims;
  }

  private async readClaims(token: string): Promise<Claims> {
    this.circle.requireSetUp();
    const options = { algorithms: ['HS256'], currentDate: nsToDate(this.clock.now()) };
    const { payload } = await jwtVerify<{ sub: string; sid: string; exp: number }>(
      token,
      this.key,
      options,
    ).catch((error) => {
      throw error.code === 'ERR_JWT_EXPIRED' ? new TokenExpired() : signedOut();
    });
    const claims = { userId: payload.sub, phoneId: payload.sid, expiresAt: payload.exp * SECOND };
    if (this.verified.size >= MAX_REMEMBERED) this.verified.clear();
    this.verified.set(token, claims);
    return claims;
  }
}
