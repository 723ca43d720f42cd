export { TrackType } from '../protocol';
export { ConnectionQuality } from './state/participants';
