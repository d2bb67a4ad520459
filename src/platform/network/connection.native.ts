import type { NetInfoState } from '@react-native-community/netinfo';

let netInfo: Promise<typeof import('@react-native-community/netinfo')> | undefined;

/**
 * Loaded when first asked: where its native part is missing, the library fails to load. Its own
 * probing of an outside address stays off; the device's word is enough.
 */
const loadNetInfo = () =>
  (netInfo ??= import('@react-native-community/netinfo').then((library) => {
    library.configure({ reachabilityShouldRun: () => false });
    return library;
  }));

/**
 * "Unknown" is no word on the network: Android has not told the library yet, or the network is of a
 * kind that it has no name for.
 */
const hasNetwork = ({ type, isConnected }: NetInfoState): boolean =>
  type === 'unknown' || !!isConnected;

/** Whether the device has a network. A device that cannot be asked counts as connected. */
export async function isConnected(): Promise<boolean> {
  try {
    const { fetch, refresh } = await loadNetInfo();
    const state = await fetch();
    // By the second question Android has mostly told it.
    return hasNetwork(state.type === 'unknown' ? await refresh() : state);
  } catch {
    return true;
  }
}

/** Calls the listener whenever the network comes or goes, until the returned function is called. */
export function subscribeNetwork(listener: (connected: boolean) => void): () => void {
  let stopped = false;
  let unsubscribe = () => {};
  // The library reports the state at hand first; that is no change.
  let known: boolean | undefined;

  void loadNetInfo().then(
    ({ addEventListener }) => {
      if (stopped) return;
      unsubscribe = addEventListener((state) => {
        const connected = hasNetwork(state);
        const changed = known !== undefined && known !== connected;
        known = connected;
        if (changed) listener(connected);
      });
    },
    () => {},
  );
  return () => {
    stopped = true;
    unsubscribe();
  };
}
