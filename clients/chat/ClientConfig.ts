import { isPlainRecord, type WebSocketClass } from '../shared';
import type { ComposerConfig } from './composer/composerConfig';
import type { StatusReporter } from './connection/NetworkConnection';
import type { OutgoingStorage } from './offline/TaskStore';
import { StateStore } from './store/StateStore';
import type { Timing } from './Timers';
import type { Transport } from './transport/Transport';

export interface MessagePaginatorConfig {
  pageSize?: number;
  maxLoadedItems?: number;
}

export interface ClientOptions {
  client?: {
    /** The service's origin; without it, the page's own. */
    baseURL?: string;
    networkConnection?: { statusReporter?: StatusReporter };
    /** Offline support: `userId` is set from the call of `connectUser`, not from the first connection. */
    persistUserOnConnectionFailure?: boolean;
    /** Keeps what is on its way when the app ends. For a client without an offline store. */
    outgoingStorage?: OutgoingStorage;
    /** Another one, for what was recorded or chosen and is not sent yet. */
    unsentFileStorage?: OutgoingStorage;
    /** For engines without one of their own, such as Node 20. */
    WebSocket?: WebSocketClass;
    transport?: Transport;
    timing?: Partial<Timing>;
  };
  channel?: { messagePaginator?: MessagePaginatorConfig };
  messagePaginator?: MessagePaginatorConfig;
  messageComposer?: { [Section in keyof ComposerConfig]?: Partial<ComposerConfig[Section]> };
  [namespace: string]: object | undefined;
}

function merge(held: unknown, values: unknown): unknown {
  if (values === undefined) return held;
  if (!isPlainRecord(held) || !isPlainRecord(values)) return values;
  const merged = Object.entries(values).map(([key, value]) => [key, merge(held[key], value)]);
  return { ...held, ...Object.fromEntries(merged) };
}

/** Settings by namespace. Writing merges, nested records included. */
export class ClientConfig {
  readonly state: StateStore<ClientOptions>;

  constructor(options: ClientOptions) {
    this.state = new StateStore(options);
  }

  getConfig<Namespace extends string>(namespace: Namespace): ClientOptions[Namespace] {
    return this.state.getLatestValue()[namespace];
  }

  setConfig<Namespace extends string>(namespace: Namespace, values: ClientOptions[Namespace]): void {
    this.set({ [namespace]: values });
  }

  set(values: ClientOptions): void {
    this.state.next(merge(this.state.getLatestValue(), values) as ClientOptions);
  }
}
