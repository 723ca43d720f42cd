/*
 * Joins one phone to the calls. After the hello it registers a `Line`, through which the rest of
 * the service reaches the phone, and sends a welcome with the calls that concern it. From then on
 * signals are passed on directly, while requests queue up as database writes, run one of the
 * `OPERATIONS` and are answered under their id after the commit. When the socket ends, its line
 * goes, and the seats it held count as absent.
 */
import type { WebSocket } from 'ws';
import {
  type CallClientFrame,
  type CallOperationName,
  type CallServerFrame,
  msToNs,
} from '../../clients/protocol';
import type { Caller } from '../circle/ChatTokens';
import { MemberSocket } from '../circle/MemberSocket';
import { parse, Refused, refusalFor, tooMuch } from '../core/errors';
import { noteNewStart } from './absence';
import type { Line } from './Lines';
import { OPERATIONS, type Operation } from './operations';
import { passSignal } from './passSignal';
import { memberOf } from './rules';
import { FRAMES } from './schemas';
import type { Service } from './service';
import { busyCalls, toRecord, userOf } from './store';

type Frame<Type> = Extract<CallClientFrame, { type: Type }>;

/** An offer lists every codec for each of its four tracks. */
export const MAX_FRAME_BYTES = 64 * 1024;
const SEATED_SILENCE_MS = 9000;
/** Requests of one person. A phone has a handful under way. */
const MAX_WAITING = 200;

/** One phone's socket to the call service. */
export class CallSocket extends MemberSocket<CallClientFrame> {
  private line?: Line;

  constructor(
    private readonly service: Service,
    socket: WebSocket,
    admit: (userId: string) => void,
  ) {
    super(service.tokens, socket, admit, FRAMES);
  }

  /**
   * A phone that holds a seat may be silent for nine seconds; without a seat, or before the hello,
   * the limit of `MemberSocket` holds.
   */
  protected override get longestSilenceMs() {
    return this.line?.sessions.size ? SEATED_SILENCE_MS : super.longestSilenceMs;
  }

  protected async enter({ userId, phoneId }: Caller, { host, is_new }: Frame<'hello'>) {
    const { service } = this;
    const line: Line = {
      userId,
      phoneId,
      host,
      isLive: false,
      sessions: new Map(),
      leftSessions: [],
      send: (frame) => this.sendFrame(frame),
      refuse: (sentence) => this.refuse(sentence),
    };
    this.line = line;
    // Added before the welcome but not yet live, so `Lines.send` passes it by. What changes until
    // then is told by the welcome.
    service.lines.add(line);
    // As a write, the welcome has its exact place among the changes.
    await service.db.write(() => {
      const busy = busyCalls(service);
      if (is_new) noteNewStart(service.lines, busy, phoneId);
      const calls = busy
        .filter(
          (call) =>
            memberOf(call, userId)?.ring === 'ringing' || call.seats.some((seat) => seat.phoneId === phoneId),
        )
        .sort((a, b) => a.createdAt - b.createdAt)
        .map((call) => toRecord(service, call));
      const user = userOf(service, userId);
      service.db.afterCommit(() => {
        line.send({ type: 'welcome', user, calls });
        line.isLive = true;
      });
    }, userId);
  }

  protected override take(frame: CallClientFrame) {
    const { line, service } = this;
    if (line && frame.type === 'signal') passSignal(service, line, frame);
    else if (line && frame.type === 'request') this.answer(line, frame);
    else super.take(frame);
  }

  protected leave(silentMs: number) {
    // The silence is counted in: a phone given up after 9000 ms has its seats marked absent from
    // nine seconds ago, not from now.
    if (this.line) this.service.lines.remove(this.line, msToNs(silentMs));
    this.line = undefined;
  }

  /** Reading goes through a write too, so that no answer is older than a change sent before it. */
  private answer(line: Line, { id, name, body }: Frame<'request'>) {
    const { service } = this;
    const work = () => {
      // Checked when the request's turn comes, since the person may have been signed out while it
      // waited.
      service.tokens.requireSignedIn(line);
      // `hasOwn` keeps inherited names such as `constructor` from passing as operations.
      if (!Object.hasOwn(OPERATIONS, name)) throw new Refused(404, 'This server cannot do that yet.');
      const { schema, run }: Operation<unknown, object> = OPERATIONS[name as CallOperationName];
      const answer = run(service, line, parse(schema, body));
      service.db.afterCommit(() => line.send({ type: 'answer', id, body: answer }));
    };
    const isTooMuch = service.db.waitingOf(line.userId) >= MAX_WAITING;
    // With 200 already waiting, the next request is not queued. Its refusal takes the same way
    // back as an error from the work.
    const answered = isTooMuch ? Promise.reject(tooMuch()) : service.db.write(work, line.userId);
    answered.catch((error) => {
      const { status, message } = refusalFor(error);
      line.send({ type: 'failure', id, status, error: message });
    });
  }

  private sendFrame(frame: CallServerFrame) {
    this.send(JSON.stringify(frame));
  }
}
