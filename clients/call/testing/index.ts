export { callRecordOf, createFakeCall, type FakeCall, type FakeCallScene, PEOPLE } from './createFakeCall';
export type { FakeCallService } from './FakeCallService';
export { type FakeDevice, FakeMedia } from './FakeMedia';
