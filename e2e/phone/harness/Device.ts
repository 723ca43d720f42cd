import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Line } from '../../harness/Line';
import { CallHardware } from '../native/calls';
import { PushHardware } from '../native/notifications';
import { Power } from './Power';

interface Sound {
  permission: 'denied' | 'granted' | 'undetermined';
  /** Answers the system's question for the microphone, once it is asked. */
  answerPermission?: (answer: Sound['permission']) => void;
  /** The recorder's options, while the microphone is on. */
  recordsWith?: object;
  /** What sounds now, and from which second on. `report` sends the app a status of its player. */
  playing?: { uri: string; from: number; report: (status: object) => void };
}

/** What outlasts a run of the app. Stand-ins keep here what a journey sets or looks at. */
export class Device {
  /** Errors and warnings. */
  readonly faults: string[] = [];
  readonly power = new Power();
  readonly secureStore = new Map<string, string>();
  /** The system's keys cannot be had for a while, and so nothing of the secure store can be read. */
  hasNoKeys = false;
  /** The one that the secure store uses unless told otherwise can never be had again. */
  hasDamagedKey = false;
  /** What the next picker answers with. Without any, the camera stays open. */
  readonly picks: object[] = [];
  /** Where the open camera will put its photo. */
  cameraTarget?: URL;
  /** With these, the phone runs the chat kit's host screen in place of the app. */
  host?: { cid: string; session: string };
  /** The assets of the photo library. Without them the build lacks that module, as the app's does. */
  library?: object[];
  readonly calls = new CallHardware();
  readonly push = new PushHardware();
  /** The native modules that the next start lacks, by the names of their stand-ins. */
  readonly missingModules: string[] = [];
  /** How much larger than usual its owner has all texts. */
  textScale = 1;
  network: 'internet' | 'mobile' | 'home only' | 'none' = 'internet';
  clipboard = '';
  /** The app keeps the screen from going dark. */
  staysLit = false;
  /** The address of a real folder, in which the app keeps files of its own. */
  readonly documents = pathToFileURL(`${mkdtempSync(path.join(tmpdir(), 'vinto-phone-'))}/`).href;
  /** The addresses of downloaded files, and of those that were handed to the share sheet. */
  readonly cache = new Set<string>();
  readonly shared: string[] = [];
  /** The video players that have not been released. */
  readonly videos = new Set<{ playing: boolean; report(event: string, payload?: object): void }>();
  readonly sound: Sound = { permission: 'undetermined' };
  /** The one on show, with what each of its buttons does. */
  alert?: { title: string; buttons: Map<string, () => void> };

  constructor(readonly line: Line) {}
}
