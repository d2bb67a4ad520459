import { focusManager, onlineManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';

/**
 * Makes React Query refetch outdated data when the device is online again or the user returns to
 * the app. React Query does this by itself only in browsers.
 */
export function enableRefetchOnReconnectAndFocus(): void {
  onlineManager.setEventListener((setOnline) => {
    void isConnected().then((isOnline) => {
      if (!isOnline) setOnline(false);
    });
    return subscribeToConnectionChanges(setOnline);
  });
  focusManager.setEventListener((setFocused) => {
    // On iPhones, the app is "inactive" while a system dialog covers it. Treat this state as
    // focused, so that closing the dialog does not refetch data.
    const subscription = AppState.addEventListener('change', (state) =>
      setFocused(state !== 'background'),
    );
    return () => subscription.remove();
  });
}

const subscribe = (listener: () => void) => onlineManager.subscribe(listener);
const getIsOnline = () => onlineManager.isOnline();

/** Whether the device is online. React Query uses the same state. */
export const useIsOnline = (): boolean => useSyncExternalStore(subscribe, getIsOnline, getIsOnline);
