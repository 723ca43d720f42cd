import type { ClientFrame, RefusedFrame, ServerFrame } from '../../protocol';
import { Connection, type ConnectionOptions, type ConnectionStatus } from '../../shared';
import { StateStore } from '../store/StateStore';

export type DataFrame = Exclude<ServerFrame, RefusedFrame>;

type Options = Omit<ConnectionOptions<ClientFrame, DataFrame>, 'onStatus' | 'service'>;

/** The connection to the message service, with the stores that views follow. */
export class ChatConnection extends Connection<ClientFrame, DataFrame> {
  readonly state = new StateStore<ConnectionStatus>({ isHealthy: false });
  readonly configState = new StateStore<{ offlineNotificationDisplayDelayMs?: number }>({
    offlineNotificationDisplayDelayMs: 2000,
  });

  constructor(options: Options) {
    super({ ...options, service: 'message', onStatus: (status) => this.state.next(status) });
  }
}
