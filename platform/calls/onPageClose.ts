/** A phone gives no notice when it ends an app: the service finds out by the lost connection. */
export const onPageClose =
  (_listener: () => void, _isLast = false): (() => void) =>
  () => {};
