export { callRecordOf, createFakeCall, type FakeCall, type FakeCallScene, PEOPLE } from './createFakeCall';
export { FakeMedia } from './FakeMedia';
