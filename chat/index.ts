export { useStableCallback } from './root/useStableCallback';
export { useStateStore } from './root/useStateStore';
export * from './theme/public';
