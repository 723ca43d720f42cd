/** For as long as the app is open. Nothing can be dropped on a phone's app. */
export const refuseFileDrops = (): (() => void) => () => {};
