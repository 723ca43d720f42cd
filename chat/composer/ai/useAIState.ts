import { type AIState, AIStates, type ChannelState, type ChatChannel } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

export { AIStates };

const IDLE = { aiState: AIStates.Idle };
const selectAIState = ({ aiState }: ChannelState) => ({ aiState });

/** What the channel's AI is doing. Idle without a channel. */
export const useAIState = (channel?: ChatChannel): { aiState: AIState } =>
  useStateStore(channel?.state, selectAIState) ?? IDLE;
