import { Club } from './examples/Club';
import type { HostProps } from './shell/signIn';
import { Unsteady } from './shell/Unsteady';

/** A larger example than the README's: in each area of both kits it has a piece, a text and a colour of its own. */
export default function ClubHost(props: HostProps) {
  return <Unsteady {...props}>{(account) => <Club {...account} />}</Unsteady>;
}
