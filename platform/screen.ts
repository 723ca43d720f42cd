import { moduleOf } from './optionalModules';

let requestsMade = 0;

async function request(change: 'activateKeepAwakeAsync' | 'deactivateKeepAwake', tag: string) {
  await moduleOf('keepAwake')[change](tag);
}

/** Keeps the screen from going dark by itself, as far as that can be had. Returns the undo. */
export function keepScreenOn(): () => void {
  const tag = `vinto-${++requestsMade}`;
  request('activateKeepAwakeAsync', tag).catch(() => {});
  return () => void request('deactivateKeepAwake', tag).catch(() => {});
}
