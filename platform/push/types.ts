/** This device's address at a push service. */
export interface PushService {
  provider: 'firebase' | 'webpush';
  /** Whether it is clear without asking anybody that this device gets no push at present. */
  isBarred(): boolean;
  /** A browser shows its question only from within a press; a phone also once by itself, however often it is tried. */
  askPermission(options: { isPressed: boolean }): Promise<void>;
  /** Rejects where this device can get no push. A browser needs the server's key to subscribe under. */
  getToken(serverKey?: () => Promise<string>): Promise<string>;
  onTokenChange(listener: (token: string) => void): () => void;
  /** Gives the token up, so that nothing arrives even if the server still knows it. Never waits for the network. */
  forget(): void;
  /** Once, while the app loads: a push may be all that it was started for. A browser's go to its service worker. */
  onPush(listener: (text: string) => Promise<void>): void;
}

export interface Channel {
  id: string;
  /** As the phone's settings show it. */
  name: string;
  vibration?: boolean;
}

export interface Notice {
  /** Takes the place of the one before it with the same cid. */
  cid: string;
  title: string;
  body: string;
  /** When it happened, in milliseconds, if not now. */
  at?: number;
  /** Says more of what is on show, without another sound. What was dismissed stays away. */
  isUpdate?: boolean;
  channel: Channel;
  /** The name of a drawable resource. */
  smallIcon?: string;
}

export interface RingNotice extends Notice {
  endsAfterMs: number;
  /** With them it rings until it is pressed. Without, it only says what is being done, and needs a silent channel. */
  buttons?: Record<'accept' | 'decline', string>;
}

export interface RingAnswer {
  /** "open" for a press beside the buttons, which leaves the ringing to the app. */
  action: 'accept' | 'decline' | 'open';
  cid: string;
  title: string;
}

/** The system's notifications. In a browser only the service worker shows any. */
export interface Tray {
  /** Only looks; never asks. A browser that refuses notifications gives no token either. */
  isAllowed(): Promise<boolean>;
  show(notice: Notice): Promise<void>;
  showRing(notice: RingNotice): Promise<void>;
  dismissRing(cid: string): Promise<void>;
  /** The cids of the notifications that ring now. A former run of the app may have shown them. */
  ringing(): Promise<string[]>;
  /** Leaves the rings unless they are named. */
  clear(options?: { rings: boolean }): Promise<void>;
  /** Once, while the app loads: a press on a notice, with its cid. One press may be reported twice. */
  onNoticePress(listener: (cid: string) => void): void;
  /** The same for rings. */
  onRingAnswer(listener: (answer: RingAnswer) => Promise<void>): void;
}
