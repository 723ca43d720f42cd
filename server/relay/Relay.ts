export interface IceServer {
  urls: string[];
  username: string;
  credential: string;
}

/** The way for the media of two phones that cannot reach each other. */
export interface Relay {
  /** What the admin should know of it, said at the start. */
  readonly advice?: string;
  /** `host` is the name or address, without a port, under which this client reaches the server. */
  iceServersFor(request: { cid: string; userId: string; host: string }): IceServer[];
  /** Stops serving one person of a call, or all of them. */
  dismiss(cid: string, userId?: string): void;
  close(): Promise<void>;
}

export const NO_RELAY: Relay = { iceServersFor: () => [], dismiss() {}, async close() {} };
