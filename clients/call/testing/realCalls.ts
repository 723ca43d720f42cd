import WebSocket from 'ws';
import { startTestServer, TestClock, type TestPerson, type TestServerOptions } from '../../../server/testing';
import { CALL_SOCKET_PATH, type CallType, type NewCallData } from '../../protocol';
import { generateRandomId, openWebSocket } from '../../shared';
import type { Call } from '../Call';
import { DravelVideoClient } from '../DravelVideoClient';
import type { OpenCallSocket } from '../service/CallService';
import { CallingState } from '../state/callingState';
import type { CallTiming } from '../timing';
import { FakeMedia } from './FakeMedia';

const QUICK: Partial<CallTiming> = {
  firstRetry: 10,
  longestRetry: 50,
  statsInterval: 30,
  wishDelay: 10,
  warmUp: 10,
};

export const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 10_000, interval: 10 });

/** A phone's line to the real service, which a test can cut and hold up. */
class Line {
  isDown = false;
  /** Of those that come from other phones. */
  losesSignals = false;
  readonly lostSignals: string[] = [];
  /** By how many milliseconds everything reaches the phone too late, an open socket included. */
  lag = 0;
  socketsOpened = 0;
  private cutSocket?: () => void;
  private held?: (() => void)[];

  constructor(private readonly address: string) {}

  readonly open: OpenCallSocket = (handlers) => {
    this.socketsOpened += 1;
    const socket: ReturnType<OpenCallSocket> = openWebSocket(
      this.address,
      {
        ...handlers,
        onOpen: () => {
          if (this.isDown) handlers.onClose();
          else if (this.lag) setTimeout(handlers.onOpen, this.lag);
          else handlers.onOpen();
        },
        onFrame: (frame: Parameters<typeof handlers.onFrame>[0]) => {
          if (this.losesSignals && frame.type === 'signal') this.lostSignals.push(frame.signal.type);
          else if (this.held) this.held.push(() => handlers.onFrame(frame));
          else if (this.lag) setTimeout(handlers.onFrame, this.lag, frame);
          else handlers.onFrame(frame);
        },
      },
      WebSocket,
    );
    this.cutSocket = handlers.onClose;
    let late: (() => void)[] | undefined;
    this.strand = () => {
      const frames: (() => void)[] = [];
      late = frames;
      return () => {
        late = undefined;
        for (const deliver of frames) deliver();
      };
    };
    const pass = (deliver: () => void) => (late ? void late.push(deliver) : deliver());
    return {
      send: (frame) => pass(() => socket.send(frame)),
      close: () => pass(() => socket.close()),
    };
  };

  /** What the phone sends on its present socket arrives only with the result, which may be after the next one's frames. */
  strand = (): (() => void) => () => {};

  cut(): void {
    this.cutSocket?.();
  }

  goDown(): void {
    this.isDown = true;
    this.cut();
  }

  /** Nothing reaches the phone until `release`; what it sends still arrives. */
  hold(): void {
    this.held ??= [];
  }

  /** What is held never arrives. */
  lose(): void {
    this.held = undefined;
  }

  release(): void {
    const frames = this.held ?? [];
    this.held = undefined;
    for (const deliver of frames) deliver();
  }
}

export class Phone {
  constructor(
    readonly person: TestPerson,
    readonly client: DravelVideoClient,
    readonly line: Line,
    readonly media: FakeMedia,
  ) {}

  get calls(): Call[] {
    return this.client.state.calls;
  }

  /** All that a call which is over must have let go of. */
  get leftovers(): unknown[] {
    return [
      ...this.calls.map(({ cid }) => cid),
      ...this.media.running,
      ...this.media.openPeers.map(() => 'link'),
      ...Array.from(this.media.received, () => 'stream'),
    ];
  }

  async ring(others: { person: TestPerson }[], video = true): Promise<Call> {
    const call = this.client.call('default', generateRandomId());
    await call.getOrCreate({ ring: true, video, data: membersOf([this, ...others]) });
    return call;
  }

  /** A call that is joined without a ring. */
  async open(type: CallType, others: Phone[], data?: NewCallData): Promise<Call> {
    const call = this.client.call(type, generateRandomId());
    await call.join({ create: true, data: { ...membersOf(others), ...data } });
    return call;
  }

  own({ type, id }: Call): Call {
    return this.client.call(type, id);
  }

  async rings(call: Call): Promise<Call> {
    await eventually(() => this.own(call).state.callingState).toBe(CallingState.RINGING);
    return this.own(call);
  }

  async join(call: Call): Promise<Call> {
    await this.own(call).join();
    return this.own(call);
  }
}

const membersOf = (people: { person: TestPerson }[]) => ({
  members: people.map(({ person }) => ({ user_id: person.id })),
});

export const heardIn = (call: Call) =>
  call.state.remoteParticipants
    .filter(({ sessionId }) => !call.state.values.awaitedSessions.includes(sessionId))
    .filter(({ audioStream, publishedTracks }) => audioStream && publishedTracks.length > 0)
    .map(({ name }) => name)
    .sort();

/** Real clients with made-up media on a real server, which end with the running test. For Node only. */
export async function startCallFamily(options?: TestServerOptions) {
  const clock = new TestClock();
  const server = await startTestServer({ clock, ...options });
  const apiKey = await server.serviceKey();
  const phones: Phone[] = [];
  onTestFinished(async () => {
    for (const { client } of phones) await client.disconnectUser();
    await server.close();
  });

  /** A name admits a new person. */
  async function phoneOf(who: string | TestPerson, timing?: Partial<CallTiming>, lag = 0): Promise<Phone> {
    const person = typeof who === 'string' ? await server.admit(who) : who;
    const [line, media] = [new Line(server.url + CALL_SOCKET_PATH), new FakeMedia()];
    line.lag = lag;
    const client = new DravelVideoClient({
      apiKey,
      user: { id: person.id },
      tokenProvider: () => server.refresh(person),
      options: { baseURL: server.url, openSocket: line.open, media, timing: { ...QUICK, ...timing } },
    });
    const phone = new Phone(person, client, line, media);
    phones.push(phone);
    await client.queryCalls();
    return phone;
  }

  /** Anna has called Ben, and they hear each other. */
  async function talking(timing?: Partial<CallTiming>) {
    const [anna, ben] = [await phoneOf('Anna', timing), await phoneOf('Ben', timing)];
    const annas = await anna.ring([ben]);
    const bens = await ben.join(await ben.rings(annas));
    await eventually(() => [heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
    return { anna, ben, annas, bens };
  }

  /** Lets time pass on the server, once it has noticed the sockets that were closed. */
  async function pass(seconds: number) {
    const connected = phones.filter(({ line, client }) => !line.isDown && client.state.connectedUser);
    await eventually(() => server.server?.context.sockets.all.length).toBe(connected.length);
    await clock.advance(seconds * 1000);
  }

  return { server, clock, apiKey, phoneOf, talking, pass };
}

export type CallFamily = Awaited<ReturnType<typeof startCallFamily>>;
