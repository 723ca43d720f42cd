export { CallKitConfig, DravelVideoClient } from '../../call';
export { CallLayer } from './CallLayer';
