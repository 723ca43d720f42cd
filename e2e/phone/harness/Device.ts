import type { Line } from '../../harness/Line';
import { CallHardware } from '../native/calls';

/** What outlasts a run of the app. Stand-ins keep here what a journey sets or looks at. */
export class Device {
  /** Errors and warnings. */
  readonly faults: string[] = [];
  readonly secureStore = new Map<string, string>();
  /** What the next picker answers with. */
  readonly picks: object[] = [];
  readonly calls = new CallHardware();
  network: 'internet' | 'home only' | 'none' = 'internet';
  clipboard = '';
  /** The one on show, with what each of its buttons does. */
  alert?: { title: string; buttons: Map<string, () => void> };

  constructor(readonly line: Line) {}
}
