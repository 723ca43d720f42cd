// A browser has no database, and its bundler keeps whatever an entry names: the store would only lengthen the first load.
export { SqliteClientError } from './SqliteClientError';
