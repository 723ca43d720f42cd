import NetInfo from '@react-native-community/netinfo';

/** Reports whether there is a network as soon as that is known, and at every change. Returns the undo. */
export function followNetwork(report: (online: boolean) => void): () => void {
  return NetInfo.addEventListener(({ isConnected, isInternetReachable }) => {
    const online = isInternetReachable ?? isConnected;
    if (online !== null) report(online);
  });
}
