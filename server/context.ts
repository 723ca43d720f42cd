import type { Rings } from './calls/Rings';
import type { ChatTokens } from './circle/ChatTokens';
import type { Circle } from './circle/Circle';
import type { AddressOf } from './core/addresses';
import type { ClockWatch } from './core/ClockWatch';
import type { Database } from './core/Database';
import type { Disk } from './core/Disk';
import type { Shares } from './core/Shares';
import type { Sockets } from './core/Sockets';
import type { Files } from './files/Files';
import type { AIAnswers } from './messaging/AIAnswers';
import type { Push } from './push/Push';
import type { Relay } from './relay/Relay';

/** What every group of routes builds on. */
export interface Context {
  db: Database;
  clock: ClockWatch;
  dataFolder: string;
  disk: Disk;
  shares: Shares;
  circle: Circle;
  tokens: ChatTokens;
  files: Files;
  push: Push;
  relay: Relay;
  rings: Rings;
  aiAnswers: AIAnswers;
  sockets: Sockets;
  addressOf: AddressOf;
}
