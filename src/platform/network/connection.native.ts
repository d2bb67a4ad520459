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

/** Android tells the library only after the first question, which is answered with "unknown". */
const hasNetwork = ({ type, isConnected }: NetInfoState): boolean =>
  type === 'unknown' || !!isConnected;

/** Whether the device has a network. A device that cannot be asked counts as connected. */
export async function isConnected(): Promise<boolean> {
  try {
    return hasNetwork(await (await loadNetInfo()).fetch());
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
