import {
  type Cursor,
  isKnownChange,
  type Seq,
  type ServiceEvent,
  type UserRecord,
  type Welcome,
} from '../../protocol';
import type { DravelChat } from '../DravelChat';
import type { ChatEvent } from '../events';
import { publishContent } from '../store/publish';
import { applyChange } from './applyChange';

const isRevision = (event: ServiceEvent) =>
  'poll' in event || ('message' in event && event.type !== 'message.new');

/**
 * The one door through which the service's changes enter, whether by socket, in an answer or while catching up.
 * Only the socket moves the cursor, because only the socket leaves nothing out.
 */
export class Sync {
  cursor?: Cursor;
  /** Events that came in an answer and are still to come by socket. */
  private readonly answered = new Set<Seq>();
  /** For each query under way, the events that arrived since it was sent. */
  private readonly journals = new Set<ServiceEvent[]>();
  private freshStarts = 0;

  constructor(private readonly client: DravelChat) {}

  welcome(welcome: Welcome): void {
    const { client } = this;
    const { cursor, resumed, reminders, relations } = welcome;
    const { seq } = cursor;
    const missed = client.offlineDb?.limitMissed(welcome.missed) ?? welcome.missed;
    if (!resumed) this.startAfresh();
    this.cursor = cursor;
    for (const answered of this.answered) if (answered <= seq) this.answered.delete(answered);
    publishContent(client.settings, welcome.settings);
    this.apply([
      ...welcome.users.map((user) => ({ type: 'user.updated' as const, user, seq })),
      { type: 'relations.updated', relations, seq },
      ...missed.map((change) => ({ ...change, seq })),
    ]);
    client.emit({ type: 'reminders.loaded', reminders });
  }

  /** Records that are true only up to that cursor were taken in, so a socket that knows of another must ask again. */
  resumeFrom(cursor: Cursor): void {
    if (this.cursor === cursor) return;
    this.cursor = cursor;
    this.client.wsConnection.reconnect();
  }

  applyLive(events: ServiceEvent[]): void {
    const last = events.at(-1);
    if (this.cursor && last) this.cursor = { ...this.cursor, seq: last.seq };
    // What an answer brought may have overtaken the message that it changes, and so have found nothing to change.
    const echoes = new Set(events.filter(({ seq }) => this.answered.delete(seq)));
    this.apply(
      events.filter((event) => !echoes.has(event) || isRevision(event)),
      echoes,
    );
  }

  applyAnswer(events: ServiceEvent[]): void {
    const fresh = events.filter(({ seq }) => seq > (this.cursor?.seq ?? 0) && !this.answered.has(seq));
    for (const { seq } of fresh) this.answered.add(seq);
    this.apply(fresh);
  }

  applyUsers(users: UserRecord[]): void {
    this.apply(users.map((user) => ({ type: 'user.updated', user, seq: user.version })));
  }

  /** An event that overtook the answer may have found nothing to change yet, so it is applied once more. */
  async query<Answer extends { seq: Seq }, Result>(
    send: () => Promise<Answer>,
    apply: (answer: Answer) => Result,
  ): Promise<Result> {
    const journal: ServiceEvent[] = [];
    const { freshStarts } = this;
    this.journals.add(journal);
    const answer = await send().finally(() => this.journals.delete(journal));
    if (freshStarts !== this.freshStarts) return this.query(send, apply);
    return this.client.batch.run(() => {
      const result = apply(answer);
      const newer = journal.filter(({ seq }) => seq > answer.seq).sort((a, b) => a.seq - b.seq);
      for (const event of newer) applyChange(this.client, event);
      return result;
    });
  }

  /** Versions mean nothing across a gap that the service cannot fill, or from one database to another. */
  private startAfresh(): void {
    if (this.cursor) this.freshStarts += 1;
    this.answered.clear();
    this.client.users.distrust();
    this.client.relations.distrust();
    this.client.channelManager.distrust();
    this.client.polls.distrust();
    this.client.threads.paginator.distrust();
  }

  /** Listeners have heard of the `echoes` already. */
  private apply(events: ServiceEvent[], echoes?: Set<ServiceEvent>): void {
    const { client } = this;
    const news: ChatEvent[] = [];
    client.batch.run(() => {
      for (const event of events.filter(isKnownChange)) {
        for (const journal of this.journals) journal.push(event);
        const told = applyChange(client, event);
        if (told && !echoes?.has(event)) news.push(told);
      }
    });
    for (const event of news) client.emit(event);
  }
}
