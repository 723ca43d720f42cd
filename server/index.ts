export { type Clock, systemClock } from './core/clock';
export { createServer, DATABASE_FILE, type Server, type ServerOptions } from './createServer';
