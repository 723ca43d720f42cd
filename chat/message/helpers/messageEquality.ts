import type { Message } from '../../../clients/chat';

/** Whether the two draw the same. The client keeps an unchanged message identical, so it seldom comes to texts. */
export const checkMessageEquality = (previous?: Message, next?: Message): boolean =>
  previous === next || JSON.stringify(previous) === JSON.stringify(next);
