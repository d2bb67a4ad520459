import { onlineManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { isConnected, subscribeNetwork } from '@/platform/network';

/** Tells the cache when the network comes or goes, which phones do not do by themselves. */
export function followNetwork(): void {
  onlineManager.setEventListener((tell) => {
    void isConnected().then((connected) => connected || tell(false));
    return subscribeNetwork(tell);
  });
}

const subscribe = (listener: () => void) => onlineManager.subscribe(listener);
const isOnline = () => onlineManager.isOnline();

/** Whether there is a network, as the reads of the server see it. */
export const useIsOnline = (): boolean => useSyncExternalStore(subscribe, isOnline, isOnline);
