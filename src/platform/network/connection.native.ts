import type { NetInfoState } from '@react-native-community/netinfo';

let loadingNetInfo: Promise<typeof import('@react-native-community/netinfo')> | undefined;

/**
 * Rejects in builds without the library's native module. Turns off the library's own connection
 * test, which sends requests to a public server.
 */
const loadNetInfo = () =>
  (loadingNetInfo ??= import('@react-native-community/netinfo').then((library) => {
    library.configure({ reachabilityShouldRun: () => false });
    return library;
  }));

/**
 * Whether the device is connected to a network. The type "unknown" counts as connected, because
 * Android may not have reported the state yet, or the library may not know this kind of network.
 */
const hasNetwork = ({ type, isConnected }: NetInfoState): boolean =>
  type === 'unknown' || !!isConnected;

/** How long Android may take after the app's start to report the state of the network. */
const NETWORK_STATE_DELAY_MS = 50;

/** Resolves to whether the device is connected to a network, or to true if that is unknown. */
export async function isConnected(): Promise<boolean> {
  try {
    const netInfo = await loadNetInfo();
    let state = await netInfo.fetch();
    if (state.type === 'unknown') {
      // Right after startup, Android may not know yet whether there is a network, so ask again.
      await new Promise((resolve) => setTimeout(resolve, NETWORK_STATE_DELAY_MS));
      state = await netInfo.refresh();
    }
    return hasNetwork(state);
  } catch {
    return true;
  }
}

/**
 * Calls the listener when the device connects or disconnects. Returns a function that unsubscribes.
 */
export function subscribeToConnectionChanges(listener: (isConnected: boolean) => void): () => void {
  let isUnsubscribed = false;
  let unsubscribe = () => {};
  // The library first reports the current state. Do not pass it on, because it is not a change.
  // Callers get the current state from `isConnected`.
  let wasConnected: boolean | undefined;

  void loadNetInfo().then(
    (netInfo) => {
      if (isUnsubscribed) return;
      unsubscribe = netInfo.addEventListener((state) => {
        const isNowConnected = hasNetwork(state);
        const hasChanged = wasConnected !== undefined && wasConnected !== isNowConnected;
        wasConnected = isNowConnected;
        if (hasChanged) listener(isNowConnected);
      });
    },
    // Ignore the error if the network library cannot be loaded. The listener is then never called.
    () => {},
  );
  return () => {
    isUnsubscribed = true;
    unsubscribe();
  };
}
