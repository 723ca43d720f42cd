export { type Clock, systemClock } from './core/clock';
export { DATABASE_FILE } from './core/dataFolder';
export { createServer, type Server, type ServerOptions } from './createServer';
