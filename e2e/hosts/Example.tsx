import { Calls } from './examples/Calls';
import { Chats } from './examples/Chats';
import type { HostProps } from './shell/signIn';
import { Unsteady } from './shell/Unsteady';

/** The README's examples: that of the call kit when the journey names an `otherId`, else that of the chat kit. */
export default function Example(props: HostProps) {
  const { otherId } = props.params;
  return (
    <Unsteady {...props}>
      {(account) => (otherId ? <Calls {...account} otherId={otherId} /> : <Chats {...account} />)}
    </Unsteady>
  );
}
