export { Connection, type ConnectionOptions, type ConnectionStatus } from './Connection';
export * from './errors';
export { generateRandomId } from './randomId';
export * from './reuse';
export * from './socket';
export * from './Timers';
export * from './TokenSource';
