import type * as phone from './nativeUploader';

/** A browser has no native modules, and so none of their events. */
export const nativeUploader: typeof phone.nativeUploader = undefined;

export const eventsOfUploader: typeof phone.eventsOfUploader = () => ({
  addListener: () => ({ remove() {} }),
});
