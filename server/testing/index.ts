export { FakePushService, PushReceiver } from './FakePushService';
export { type ServerProcess, spawnServer } from './serverProcess';
export { TestCallSocket } from './TestCallSocket';
export { TestClock } from './TestClock';
export { startTestServer, type TestPerson, type TestServer, type TestServerOptions } from './TestServer';
export { connect, TestSocket } from './TestSocket';
