import NetInfo from '@react-native-community/netinfo';

/**
 * Reports whether there is a network as soon as that is known, and at every change. Returns the undo.
 * Whether it reaches the internet is not asked: the server may stand at home.
 */
export function followNetwork(report: (online: boolean) => void): () => void {
  return NetInfo.addEventListener(({ isConnected }) => {
    if (isConnected !== null) report(isConnected);
  });
}

/** Tells when one network takes the place of another, as mobile data that of Wi-Fi, with no gap between them. */
export function onNetworkSwitch(tell: () => void): () => void {
  let last: string | undefined;
  return NetInfo.addEventListener(({ isConnected, type }) => {
    const before = last;
    last = isConnected ? type : undefined;
    if (before && last && before !== last) tell();
  });
}
