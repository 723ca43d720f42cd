export { useStableCallback } from './root/useStableCallback';
export { useStateStore } from './root/useStateStore';
