import type { CallUser } from '../../protocol';
import type { Call } from '../Call';
import { ObservableStore } from './ObservableStore';

export class ClientState extends ObservableStore<{ connectedUser?: CallUser; calls: Call[] }> {
  readonly connectedUser$ = this.field('connectedUser');
  /** The calls that ring or run, in the order of their arrival. A new list too when one gets `ringing`. */
  readonly calls$ = this.field('calls');

  get connectedUser() {
    return this.values.connectedUser;
  }

  get calls() {
    return this.values.calls;
  }
}
