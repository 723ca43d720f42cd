import { randomBytes, randomInt } from 'node:crypto';
import { EventEmitter } from 'node:events';
import type { PersonRecord, TimestampNS, Whole } from '../../clients/protocol';
import { type Clock, DAY } from '../core/clock';
import type { Database } from '../core/Database';
import { Refused } from '../core/errors';
import { hashOf, randomText } from '../core/secrets';

type Status = 'waiting' | 'member' | 'declined' | 'removed';
type PersonRow = { id: string; name: string; status: Status; admin: number };

export interface Session {
  phoneId: string;
  person: PersonRecord;
}

/** Emitted inside the write that causes them, so what a listener stores is part of it. */
interface CircleEvents {
  /** Admitted or renamed. */
  memberChanged: [personId: string];
  memberRemoved: [personId: string];
  memberBlocked: [byId: string, personId: string];
  phoneSignedOut: [phoneId: string];
}

interface JoinRequest {
  address: string;
  name: string;
  device: string;
  /** The phone has used its session, so the answer came through. */
  isAnswered?: boolean;
}

interface Code {
  hash: string;
  person_id: string;
  expires_at: TimestampNS;
}

const MAX_WAITING = 100;
const REQUEST_LIFETIME = 7 * DAY;
export const CODE_LIFETIME = DAY;
const NEVER_LET_IN = "status IN ('waiting', 'declined')";
// Without the characters that are mistaken for each other when read aloud or copied by hand.
const CODE_ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

const codeGroup = () =>
  Array.from({ length: 4 }, () => CODE_ALPHABET[randomInt(CODE_ALPHABET.length)]).join('');
const hashOfCode = (code: string) => hashOf(code.toUpperCase().replace(/[\s-]/g, ''));
const toPerson = ({ id, name, status, admin }: PersonRow): Whole<PersonRecord> => ({
  id,
  name,
  status,
  admin: admin === 1,
});

/** Who belongs to the circle. Whatever changes it is called inside `Database.write`. */
export class Circle extends EventEmitter<CircleEvents> {
  /** How the waiting people asked. It is not stored: a restart forgives. */
  private requests = new Map<string, JoinRequest>();
  /** The codes that were taken, by the hash of the session they gave, until a phone uses that. Not stored either. */
  private readonly takenCodes = new Map<string, Code>();

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
  ) {
    super();
  }

  get hasAdmin() {
    return Boolean(this.db.get('SELECT 1 FROM people WHERE admin = 1'));
  }

  /** Before calling a session invalid, which makes its phone forget it: the real data may be on an unmounted disk. */
  requireSetUp() {
    if (!this.hasAdmin) throw new Refused(503, 'Vinto is not set up yet. Try again later.');
  }

  findSession(secret: string): Session | undefined {
    const hash = hashOf(secret);
    const row = this.db.get<PersonRow & { phoneId: string }>(
      'SELECT p.*, s.id AS phoneId FROM sessions s JOIN people p ON p.id = s.person_id WHERE s.hash = ?',
      hash,
    );
    if (!row) return undefined;
    this.takenCodes.delete(hash);
    const request = this.requests.get(row.id);
    if (request) request.isAnswered = true;
    return { phoneId: row.phoneId, person: toPerson(row) };
  }

  /** A session that is merely unknown may be newer than a restored backup. */
  wasRemoved(secret: string) {
    return Boolean(this.db.get('SELECT 1 FROM removed_sessions WHERE hash = ?', hashOf(secret)));
  }

  people(): PersonRecord[] {
    return this.db
      .all<PersonRow>("SELECT * FROM people WHERE status IN ('waiting', 'member') ORDER BY rowid")
      .map(toPerson);
  }

  join(name: string, device: string, from: { address: string; limit: number }): string {
    const waiting = this.db.column<string>("SELECT id FROM people WHERE status = 'waiting' ORDER BY rowid");
    this.requests = new Map([...this.requests].filter(([id]) => waiting.includes(id)));
    const fromThere = [...this.requests].filter(([, { address }]) => address === from.address);
    // Whoever never got the answer asks again, and the admin would see two people, one of whom nobody is.
    const again = fromThere.find(
      ([, request]) => !request.isAnswered && request.name === name && request.device === device,
    );
    if (again) {
      this.endSessionsOf(again[0]);
      return this.startSession(again[0], device);
    }
    if (fromThere.length >= from.limit) {
      throw new Refused(429, 'Too many people are waiting. Ask the admin, then try again.');
    }
    if (waiting.length >= MAX_WAITING) this.db.run('DELETE FROM people WHERE id = ?', waiting[0]);
    const id = this.addPerson(name, 'waiting', false);
    this.requests.set(id, { address: from.address, device, name });
    return this.startSession(id, device);
  }

  /** Those who were declined, or never answered, go with their names. */
  forgetOldRequests(now: TimestampNS) {
    this.db.run(
      `DELETE FROM people WHERE ${NEVER_LET_IN} AND id NOT IN (SELECT person_id FROM sessions WHERE created_at > ?)`,
      now - REQUEST_LIFETIME,
    );
  }

  /** For an admin's lost phone, whose finder may also have made codes. */
  signOutAdmin() {
    for (const id of this.db.column<string>('SELECT id FROM people WHERE admin = 1')) this.endSessionsOf(id);
    this.db.run('DELETE FROM codes');
  }

  signInAdmin(name: string, device: string): string {
    // Messages that mention them hold the old name.
    this.db.run(
      'INSERT OR IGNORE INTO former_names SELECT id, name FROM people WHERE admin = 1 AND name != ?',
      name,
    );
    const known = this.db.get<PersonRow>('UPDATE people SET name = ? WHERE admin = 1 RETURNING *', name);
    const id = known?.id ?? this.addPerson(name, 'member', true);
    this.emit('memberChanged', id);
    return this.startSession(id, device);
  }

  recover(text: string, device: string): string {
    const hash = hashOfCode(text);
    const code =
      this.db.get<Code>(
        'DELETE FROM codes WHERE hash = ? AND expires_at >= ? RETURNING *',
        hash,
        this.clock.now(),
      ) ?? this.takeBack(hash);
    if (!code) throw new Refused(403, 'That code is wrong or no longer works. Ask the admin for a new one.');
    const session = this.startSession(code.person_id, device);
    this.takenCodes.set(hashOf(session), code);
    return session;
  }

  accept(id: string) {
    this.decide(id, 'member');
    this.emit('memberChanged', id);
  }

  decline(id: string) {
    this.decide(id, 'declined');
  }

  remove(id: string) {
    if (this.member(id).admin) throw new Refused(403, 'The admin cannot be removed.');
    this.db.run("UPDATE people SET status = 'removed' WHERE id = ?", id);
    this.db.run('DELETE FROM codes WHERE person_id = ?', id);
    this.db.run('INSERT INTO removed_sessions SELECT hash FROM sessions WHERE person_id = ?', id);
    this.endSessionsOf(id);
    this.emit('memberRemoved', id);
  }

  /** Their earlier codes go on working: someone with a new phone and a new tablet gets one for each. */
  makeCode(id: string): string {
    this.member(id);
    const code = [codeGroup(), codeGroup(), codeGroup()].join('-');
    const now = this.clock.now();
    this.db.run('DELETE FROM codes WHERE expires_at < ?', now);
    this.db.run('INSERT INTO codes VALUES (?, ?, ?)', hashOfCode(code), id, now + CODE_LIFETIME);
    return code;
  }

  signOut({ phoneId, person }: Session) {
    this.endSession(phoneId);
    // Whoever was never let in has no way back to this record, so the request goes with the session.
    this.db.run(`DELETE FROM people WHERE id = ? AND ${NEVER_LET_IN}`, person.id);
  }

  /** Whoever never got the answer types their code again. The session that it gave is nobody's, and ends. */
  private takeBack(hash: string): Code | undefined {
    const [lost, code] = [...this.takenCodes].find(([, taken]) => taken.hash === hash) ?? [];
    if (!lost || !code || code.expires_at < this.clock.now()) return undefined;
    this.takenCodes.delete(lost);
    const session = this.db.get<{ id: string }>('SELECT id FROM sessions WHERE hash = ?', lost);
    if (!session) return undefined;
    this.endSession(session.id);
    return code;
  }

  private addPerson(name: string, status: Status, admin: boolean) {
    // The leading letter keeps a record that is keyed by ids in its order.
    const id = `u${randomBytes(8).toString('hex')}`;
    this.db.run('INSERT INTO people VALUES (?, ?, ?, ?)', id, name, status, Number(admin));
    return id;
  }

  private member(id: string) {
    const row = this.db.get<PersonRow>("SELECT * FROM people WHERE id = ? AND status = 'member'", id);
    if (!row) throw new Refused(404, 'That person is not in Vinto.');
    return row;
  }

  /** The same decision twice is harmless: its first answer may have been lost. */
  private decide(id: string, status: Status) {
    const sql = "UPDATE people SET status = @status WHERE id = @id AND status IN ('waiting', @status)";
    if (!this.db.run(sql, { id, status })) throw new Refused(404, 'That person is no longer waiting.');
  }

  private startSession(personId: string, device: string) {
    const secret = randomText(32);
    const values = [randomText(12), hashOf(secret), personId, device, this.clock.now()];
    this.db.run('INSERT INTO sessions VALUES (?, ?, ?, ?, ?)', ...values);
    return secret;
  }

  private endSessionsOf(personId: string) {
    const ids = this.db.column<string>('SELECT id FROM sessions WHERE person_id = ?', personId);
    for (const id of ids) this.endSession(id);
  }

  private endSession(phoneId: string) {
    this.db.run('DELETE FROM sessions WHERE id = ?', phoneId);
    this.emit('phoneSignedOut', phoneId);
  }
}
