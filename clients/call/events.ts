import type { CallNotice, CallUser } from '../protocol';
import { videoLoggerSystem } from './logger';
import type { CallSession } from './state/CallState';

/** The call as it is once the event has happened. */
interface OfCall {
  call_cid: string;
  call: { cid: string; created_by: CallUser; session?: CallSession };
}

export type CallHappening =
  | CallNotice
  | { type: 'call.ring' | 'call.updated' | 'call.ended' | 'call.live_started' | 'call.moderation_blur' }
  /** Left on this phone, because a line was dead for too long. */
  | { type: 'call.broken_off' };

export type CallEventType = CallHappening['type'];
type Having<Happening, Type> = Happening extends { type: infer Types }
  ? Type extends Types
    ? Happening & { type: Type }
    : never
  : never;
export type CallEvent<Type extends CallEventType = CallEventType> = OfCall & Having<CallHappening, Type>;
export type CallRejectedEvent = CallEvent<'call.rejected'>;

export class CallEmitter {
  private readonly listeners = new Set<{ type: CallEventType; run(event: CallEvent): void }>();

  on<Type extends CallEventType>(type: Type, listener: (event: CallEvent<Type>) => void): () => void {
    const entry = { type, run: listener as (event: CallEvent) => void };
    this.listeners.add(entry);
    return () => void this.listeners.delete(entry);
  }

  /** A listener that fails must not keep a call from ending. */
  emit(event: CallEvent): void {
    for (const listener of [...this.listeners]) {
      try {
        if (listener.type === event.type) listener.run(event);
      } catch (error) {
        videoLoggerSystem.getLogger('events').error(`A listener of ${event.type} failed`, error);
      }
    }
  }
}
