import { type PropsWithChildren, useMemo } from 'react';
import { vi } from 'vitest';
import { MessageListItemProvider } from '../channel/list/MessageListItemContext';
import { Message, type MessageProps } from '../message/Message';
import { useTheme } from '../theme/ThemeContext';
import { renderInChannel } from './renderInChannel';

/** Draws one message in a loaded chat, without a list. `list` records what the message asks of one. */
export async function renderMessage(props: MessageProps, options?: Parameters<typeof renderInChannel>[1]) {
  const list = { goToMessage: vi.fn(async () => {}), setNativeScrollability: vi.fn() };
  function List({ children }: PropsWithChildren) {
    const { theme } = useTheme();
    const value = useMemo(() => ({ ...list, modifiedTheme: theme, noGroupByUser: false }), [theme]);
    return <MessageListItemProvider value={value}>{children}</MessageListItemProvider>;
  }
  const row = (changes?: Partial<MessageProps> | null) => (
    <List>{changes !== null && <Message goToMessage={list.goToMessage} {...props} {...changes} />}</List>
  );
  const view = await renderInChannel(row(), options);
  /** With null the message leaves the list. */
  const redraw = (changes: Partial<MessageProps> | null) => view.rerender(row(changes));
  return { ...view, list, redraw };
}
