import { Calls } from './examples/Calls';
import { Chats } from './examples/Chats';
import type { HostProps } from './shell/signIn';

/** The README's examples: that of the call kit when the journey names an `otherId`, else that of the chat kit. */
export default function Example({ params: { otherId }, ...member }: HostProps) {
  const account = { ...member, baseURL: location.origin };
  return otherId ? <Calls {...account} otherId={otherId} /> : <Chats {...account} />;
}
