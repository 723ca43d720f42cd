export type { ReminderRecord, TimestampNS } from '../protocol';
export { asTimestampNS, msToNs, nowNs, nsToDate, nsToMs } from '../protocol';
export { generateRandomId } from './randomId';
export * from './records';
export { arePicksEqual, StateStore, type Unsubscribe } from './store/StateStore';
