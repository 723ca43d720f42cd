import type { ChatChannel } from '../channels/ChatChannel';
import type { Command } from '../records';
import { LocalSearchSource } from './LocalSearchSource';

export function findCommands({ configState }: ChatChannel, query: string): Command[] {
  const { availableCommands } = configState.getLatestValue();
  return availableCommands.filter(({ name }) => name.startsWith(query.toLowerCase()));
}

/** The channel's commands that begin with the query, as they are at each search. */
export class CommandSearchSource extends LocalSearchSource<Command> {
  constructor(channel: ChatChannel) {
    super((query) => findCommands(channel, query));
  }
}
