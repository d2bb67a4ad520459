import { focusManager, onlineManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { isConnected, subscribeNetwork } from '@/platform/network';

/** Tells the cache when the network or the user comes or goes, which phones do not do by themselves. */
export function followNetwork(): void {
  onlineManager.setEventListener((tell) => {
    void isConnected().then((connected) => connected || tell(false));
    return subscribeNetwork(tell);
  });
  focusManager.setEventListener((tell) => {
    // On an iPhone "inactive" only means that a dialog of the system lies over the app.
    const watch = AppState.addEventListener('change', (state) => tell(state !== 'background'));
    return () => watch.remove();
  });
}

const subscribe = (listener: () => void) => onlineManager.subscribe(listener);
const isOnline = () => onlineManager.isOnline();

/** Whether there is a network, as the reads of the server see it. */
export const useIsOnline = (): boolean => useSyncExternalStore(subscribe, isOnline, isOnline);
