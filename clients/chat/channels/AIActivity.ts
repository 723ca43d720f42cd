import type { AISignal } from '../../protocol';
import { type AIState, AIStates } from '../records';
import type { ChannelManager } from './ChannelManager';

/** In which chats an AI is answering. It is kept apart from the channels, since one may be opened only later. */
export class AIActivity {
  private readonly states = new Map<string | undefined, AIState>();

  constructor(private readonly channels: Pick<ChannelManager, 'get'>) {}

  stateOf(cid?: string): AIState {
    return this.states.get(cid) ?? AIStates.Idle;
  }

  receive({ cid, state }: AISignal): void {
    if (state === AIStates.Idle) this.states.delete(cid);
    else this.states.set(cid, state);
    const channel = this.channels.get(cid);
    if (channel && channel.state.aiState !== state) channel.state.partialNext({ aiState: state });
  }

  /** An answer that a new connection is not told of has ended meanwhile. */
  replace(running: AISignal[] = []): void {
    for (const cid of [...this.states.keys()]) {
      if (cid && !running.some((each) => each.cid === cid)) this.receive({ cid, state: AIStates.Idle });
    }
    for (const signal of running) this.receive(signal);
  }
}
