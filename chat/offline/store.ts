import { loadSqlite } from '../../platform';
import { setBindingLoader } from './binding';

// Joined here, so that the store itself loads without the toolkit and its tests run in Node.
setBindingLoader(loadSqlite);

export { OfflineDB } from './OfflineDB';
export { OfflineStoreApis } from './OfflineStoreApis';
export { SqliteClient } from './SqliteClient';
