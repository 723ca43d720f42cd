/** The undos of what the push handling has subscribed to, by the cid of the call. */
export const pushUnsubscriptionCallbacks = new Map<string, (() => void)[]>();

/** False while a `DravelCall` is mounted: its views follow the call then. */
export const canAddPushWSSubscriptionsRef = { current: true };
