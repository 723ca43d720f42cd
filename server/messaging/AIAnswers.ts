import { EventEmitter } from 'node:events';
import type { AISignal } from '../../clients/protocol';

export interface AIAnswer {
  /** Aborted when a member stops the answer, or a newer one takes its place. */
  signal: AbortSignal;
  /** The thinking is over, and the text begins to come. */
  generate(): void;
  end(): void;
}

/**
 * The answers that an assistant is working on, one for each chat at most. They are never stored, so none outlasts a
 * restart. Vinto sets up no assistant: until something calls `begin`, every chat is idle.
 */
export class AIAnswers extends EventEmitter<{ changed: [signal: AISignal] }> {
  private readonly running = new Map<string, { controller: AbortController; state: AISignal['state'] }>();

  begin(cid: string): AIAnswer {
    const controller = new AbortController();
    const replaced = this.running.get(cid);
    this.move(cid, controller, 'thinking');
    replaced?.controller.abort();
    const moveTo = (state: AISignal['state']) => () => {
      if (this.running.get(cid)?.controller === controller) this.move(cid, controller, state);
    };
    return { signal: controller.signal, generate: moveTo('generating'), end: moveTo('idle') };
  }

  stop(cid: string): void {
    const answer = this.running.get(cid);
    if (!answer) return;
    this.move(cid, answer.controller, 'idle');
    answer.controller.abort();
  }

  all(): AISignal[] {
    return [...this.running].map(([cid, { state }]) => ({ cid, state }));
  }

  private move(cid: string, controller: AbortController, state: AISignal['state']): void {
    if (state === 'idle') this.running.delete(cid);
    else this.running.set(cid, { controller, state });
    this.emit('changed', { cid, state });
  }
}
