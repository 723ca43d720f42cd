import { type PropsWithChildren, useMemo, useState } from 'react';
import {
  Channel,
  type ChannelProps,
  Message,
  type MessageProps,
  type MessagesContextValue,
  MessagesProvider,
  useMessagesContext,
  useTheme,
} from '../chat';
import { MessageListItemProvider } from '../chat/testing/workbench';
import type { Message as MessageRecord } from '../clients/chat';
import { makeMessage, people } from '../clients/chat/testing';
import { useFakeChannel } from './fakeChat';
import { State, States } from './States';

/** A message, and settings of the channel that hold for it alone. */
export type Row = Partial<MessageRecord> & {
  props?: Partial<MessageProps>;
  settings?: Partial<MessagesContextValue>;
};

const SINGLE: MessageProps['groupStyles'] = ['single'];

/** The page stands in for the list, whose rows these would be. */
function AsList({ children }: PropsWithChildren) {
  const { theme } = useTheme();
  const value = useMemo(
    () => ({
      goToMessage: async () => {},
      modifiedTheme: theme,
      noGroupByUser: false,
      setNativeScrollability() {},
    }),
    [theme],
  );
  return <MessageListItemProvider value={value}>{children}</MessageListItemProvider>;
}

function MadeUpMessage({ props, settings, ...patch }: Row) {
  const [message] = useState(() => makeMessage(patch));
  return (
    <MessagesProvider value={{ ...useMessagesContext(), ...settings }}>
      <Message groupStyles={SINGLE} {...props} message={message} />
    </MessagesProvider>
  );
}

/** A page of named groups of messages in a chat. Its children follow as further states. */
export function MessageStates({
  children,
  states,
  ...settings
}: PropsWithChildren<ChannelProps & { states: Record<string, Row[]> }>) {
  return (
    <Channel channel={useFakeChannel()} {...settings}>
      <AsList>
        <States>
          {Object.entries(states).map(([name, rows]) => (
            <State edgeToEdge key={name} name={name}>
              {rows.map((row, position) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the rows never change
                <MadeUpMessage key={position} {...row} />
              ))}
            </State>
          ))}
          {children}
        </States>
      </AsList>
    </Channel>
  );
}

/** Each row twice: as received and as sent. */
export const onBothSides = (...rows: Row[]): Row[] =>
  rows.flatMap((row) => [
    { text: '', ...row },
    { text: '', ...row, user: people.anna },
  ]);
