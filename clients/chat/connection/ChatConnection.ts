/*
 * Binds the shared connection to two stores: a new status replaces the whole state, while a change
 * of `isBroken` is published as that one field.
 */
import type { ClientFrame, RefusedFrame, ServerFrame } from '../../protocol';
import { Connection, type ConnectionOptions, type ConnectionStatus } from '../../shared';
import { publish } from '../store/publish';
import { StateStore } from '../store/StateStore';

export type DataFrame = Exclude<ServerFrame, RefusedFrame>;

type Options = Omit<ConnectionOptions<ClientFrame, DataFrame>, 'onBroken' | 'onStatus' | 'service'>;
/** Any other status clears `isBroken`. */
type ChatConnectionStatus = ConnectionStatus & { isBroken?: true };

/** The connection to the message service, with the stores that views follow. */
export class ChatConnection extends Connection<ClientFrame, DataFrame> {
  readonly state = new StateStore<ChatConnectionStatus>({ isHealthy: false });
  readonly configState = new StateStore<{ offlineNotificationDisplayDelayMs?: number }>({
    offlineNotificationDisplayDelayMs: 2000,
  });

  constructor(options: Options) {
    super({
      ...options,
      service: 'message',
      // Both callbacks use `this`, and the stores are created after `super` returns, so neither
      // may be called while the base constructor is still running.
      onStatus: (status) => this.state.next(status),
      onBroken: (isBroken) => publish(this.state, { isBroken: isBroken || undefined }),
    });
  }
}
