export { useStableCallback } from '../../common';
